#include "game/scene/hud/PlayerUI.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/events/pass/PassEntrances.h"
#include "game/map/edit/BuildEdit.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBars.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/LevelModule.h"
#include "game/scene/Attention.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/Situation.h"
#include "game/shop/GiftButton.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(PlayerUI, View)

namespace {

constexpr float kFadeSeconds = UIModule::AnimTime / 1000.f;  // as long as anything takes to leave
constexpr int kOrderBeats = 8;  // no more, as something can be sent off most of the time

// The buttons that have come, and whether the player knows what each is for.
using KnownButtons = std::map<std::string, bool>;
constexpr std::string_view kKnownButtons = "KnownHomeButtons";

bool IsKnown(std::string_view button) {
  const auto known = GameManager::LocalDataModule().Read<KnownButtons>(kKnownButtons);
  const auto found = known.find(std::string(button));
  return found != known.end() && found->second;
}

void Remember(std::string_view button, bool isKnown) {
  auto known = GameManager::LocalDataModule().Read<KnownButtons>(kKnownButtons);
  known[std::string(button)] |= isKnown;
  GameManager::LocalDataModule().Write(kKnownButtons, known);
}

// Null while the home screen has none.
ResourceBars* Counters() {
  const ResourceBarBase* coins =
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  return coins ? coins->object->GetInParent<ResourceBars>() : nullptr;
}

// That of a button or of anything in it, or null.
const RedPointUI* ShownPoint(const Object& part) {
  if (!part.Active()) return nullptr;
  const auto* point = part.GetExact<RedPointUI>();
  if (point && point->redCount->object->ActiveSelf()) return point;
  for (const Object* child : part.Children())
    if (const RedPointUI* found = ShownPoint(*child)) return found;
  return nullptr;
}

}  // namespace

bool PlayerUI::IsInSight() {
  return !GameManager::UIModule().HasDialogOpen() && Run::Get<TheUI>().State() == PlayerUIState::Whole;
}

bool PlayerUI::IsComing() {
  const PlayerUI* screen = Run::Get<TheUI>().Screen();
  const Group* shown = screen && screen->object->Active() ? screen->object->Get<Group>() : nullptr;
  return shown && shown->alpha < 1 && Run::Get<TheUI>().State() == PlayerUIState::Whole;
}

void PlayerUI::Start() {
  for (const HomeEntry& entry : HomeEntry::All()) Add(entry);
  BindCounters();
  WatchFeatures();
  WatchSigns();
  Forget(CheckActivityBubble(Life()));
}

void PlayerUI::WatchFeatures() {
  subscriptions_ += Subscribe<EventModuleUnlock>([this](const EventModuleUnlock&) { RefreshLevelUnLock(); });
  subscriptions_ += Subscribe<EventSkipGuideEnd>([this](const EventSkipGuideEnd&) { RefreshLevelUnLock(); });
  subscriptions_ += Subscribe<EventGuideStart>([this](const EventGuideStart& step) {
    for (const auto& [entry, shown] : entries_) {
      if (entry.guide.id == step.id && entry.guide.subId == step.subId) shown->SetActive(true);
    }
  });
  RefreshLevelUnLock();
}

void PlayerUI::WatchSigns() {
  subscriptions_ += Subscribe<PlayerUIButtonEffectEvent>([this](const PlayerUIButtonEffectEvent& effect) {
    if (HomeButton* button =
            Get(effect.type == PlayerUIButtonEffect::TraderFlash ? "tradingBtn" : "harborBtn"))
      button->SetFlash(effect.isOn, kOrderBeats);
  });
  Listen<EventScored>([this](const EventScored& deed) {
    if (Object* button = FindInSight("activityBtn"))
      button->Get<HomeButton>()->ShowGain(LanguageHelper::Text(deed.event), deed.points,
                                          Get("activityBtn")->button->sprite);
  });
  if (Object* pass = Find("goldenPassBtn")) pass->Add<GoldenPassHomeBtn>();
  GameManager::RechargeStoreModule().GetIsOpenButton();
  DragonGiftUI();
}

// --- Buttons ---

void PlayerUI::Add(const HomeEntry& entry) {
  const bool isButton = !entry.icon.empty();
  Object* made = Run::Get<Views>().Open(isButton ? "HomeButton" : entry.view, places[entry.place]);
  made->name = entry.name;
  made->SetActive(false);
  entries_.push_back({entry, made});
  if (!isButton) return;
  Button& button = *made->Get<HomeButton>()->button;
  button.sprite = entry.icon;
  made->Get<HomeButton>()->label->Set(LanguageHelper::Text(entry.NameKey()));
  button.object->name = entry.name;  // for the statistics
  button.onClick.Add([this, name = entry.name] {
    Remember(name, true);
    if (fresh_ == Get(name)) LetFlash(nullptr);
  });
  if (entry.waiting) made->Get<HomeButton>()->redPoint->Follow(entry.waiting);
  if (entry.open)
    button.onClick.Add(entry.open);
  else
    Bind(button, entry.view);
}

Object* PlayerUI::Find(std::string_view name) const {
  const auto found = std::ranges::find(entries_, name, [](const Shown& shown) { return shown.entry.name; });
  return found == entries_.end() ? nullptr : found->object.Get();
}

Object* PlayerUI::FindInSight(std::string_view name) const {
  Object* button = Find(name);
  auto* menu = button ? button->Parent()->GetInParent<HomeButton>() : nullptr;
  return menu ? menu->object : button;
}

std::optional<int> PlayerUI::News(const Object& button) {
  if (const RedPointUI* point = ShownPoint(button)) return std::atoi(point->redCount->text.Str().c_str());
  const auto* home = button.GetExact<HomeButton>();
  const bool calls = (home && home->flash->Active()) || button.GetExact<GiftButton>();  // an offer soon ends
  return calls ? std::optional(0) : std::nullopt;
}

void PlayerUI::RefreshLevelUnLock() { Forget(RefreshWhenLoaded(Life())); }

Task<> PlayerUI::RefreshWhenLoaded(std::stop_token stop) {
  while (Run::Get<Situation>().isLoading) co_await NextFrame(stop);
  auto known = GameManager::LocalDataModule().Read<KnownButtons>(kKnownButtons);
  const bool isFirstLook = known.empty();  // whoever has played elsewhere knows what is there
  std::vector<HomeEntry> open;
  for (const auto& [entry, shown] : entries_) {
    const std::string name(entry.name);
    if (entry.IsShown()) {
      open.push_back(entry);
      const bool needsNoWords = isFirstLook || entry.Purpose().empty();
      // In a menu they crowd nothing, and they have to be there as soon as they fold behind it.
      if (needsNoWords || HomeEntry::HaveMenus()) known.try_emplace(name, needsNoWords);
    }
    shown->SetActive(entry.IsShown() && known.contains(name));
  }
  GameManager::LocalDataModule().Write(kKnownButtons, known);
  introducing_.Stop();
  Forget(Introduce(std::move(open), introducing_.Token()));
}

// --- What taps do ---

void PlayerUI::Bind(Button& button, std::string_view view, std::any context) {
  subscriptions_ += button.onClick.Subscribe([&button, view, context] {
    const Object* pattern = Run::Get<Views>().Pattern(view);
    if (!pattern) return;
    if (pattern->Get<UI::Dialog>()) {
      GameManager::UIModule().ShowDialogByName(view, context);
    } else if (pattern->Get<CommonBaseBubble>()) {
      // A press beside a bubble has closed it by now, also one on its own button.
      if (Run::Get<OpenThings>().TopAtPress() != view) ShowBubble(view, *button.object);
    } else if (Object* panel = Run::Get<TheUI>().GetPanel(view)) {
      panel->SetActive(true);
    }
  });
}

void PlayerUI::ShowBubble(std::string_view view, Object& beside) {
  Object* bubble = CommonBaseBubble::CreateBubble(view, beside, CommonBaseBubble::Side::Right);
  GameManager::BubbleModule().AddMainUiBubble(*bubble);
}

void PlayerUI::NewUserBuffOnclick() {
  if (Object* button = Find("newUserBuffBtn")) ShowBubble("NewUserBuffBubble", *button);
}

void PlayerUI::OnClickEditBtn() { BuildEdit::ShowBuildEdit(BuildEditType::Multi); }
void PlayerUI::OnClickIsLandRanking() { LeagueEntranceDialog::ShowDialog(LeagueMatchType::IsLand); }

// --- What features have to tell ---

void PlayerUI::SetOrderMarking(OrderType type, bool on) {
  if (HomeButton* button = Get(type == OrderType::Plane ? "tradingBtn" : "harborBtn"))
    button->marking->SetActive(on);
}

void PlayerUI::SendPlayerButtonEffectEvent(PlayerUIButtonEffect type, bool isOn) {
  Publish(PlayerUIButtonEffectEvent{type, isOn});
}

void PlayerUI::OperationGiftBtn(bool isOn, int64_t expireTime, int giftPackageId) {
  auto* button = Get<GiftButton>("giftBtn");
  if (!button || !GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Harbor)) return;
  button->object->SetActive(isOn);
  if (isOn) button->GiftCountdown(expireTime, giftPackageId);
}

void PlayerUI::DragonGiftUI() {
  if (auto* button = Get<DragonGiftButton>("dragonGiftButton")) button->GiftCountdown();
}

void PlayerUI::SetIsLandUI(bool on) {
  if (auto* panel = Run::Get<TheUI>().GetPanel<IsLandUi>()) {
    panel->object->SetActive(on);
    if (on) panel->Init();
  }
  if (Object* vitality = Find("vitalityBut"); vitality && on) vitality->SetActive(false);
  if (!on) RefreshLevelUnLock();
}

Vec2 PlayerUI::GetChatBtnPosition() const {
  const Object* button = Find("chatBtn");
  return button ? Vec2(object->ToLocal(button->Position())) : Vec2(0);
}

Task<> PlayerUI::CheckActivityBubble(std::stop_token stop) {
  co_await Run::Get<SplashPanel>().Gone(stop);
  co_await Delay(4, stop);  // the player looks round
  co_await Tell(
      "activityBtn", [] { return GameManager::ActivityModule().News(); }, stop);
}

Task<bool> PlayerUI::Tell(std::string_view name, std::function<Phrase()> words, std::stop_token stop) {
  constexpr double kGlance = 1;  // seconds
  const auto& attention = Run::Get<Attention>();
  auto& speaker = Run::Get<OneSpeaker>();
  for (double seen = 0; seen < kGlance;) {
    while (hint_ || !attention.IsFreeFor(Interruption::Detour) || !speaker.IsSilent())
      co_await NextFrame(stop);
    Object* button = FindInSight(name);
    const Phrase news = words();
    if (!button || !button->Active() || news.empty()) co_return false;
    using enum CommonBaseBubble::Side;
    const bool isInARow =
        !button->IsChildOf(places[HomeEntry::Left]) && !button->IsChildOf(places[HomeEntry::Right]);
    hint_ = ActivityBubble::CreateBubble(*button, news, isInARow ? Up : Left);
    const double since = Run::Get<Clock>().Time();
    do {
      speaker.MaySpeak(*object, OneSpeaker::Rank::Remark);
      co_await NextFrame(stop);
    } while (hint_);
    seen = Run::Get<Clock>().Time() - since;
  }
  co_return true;
}

// --- New buttons ---

void PlayerUI::LetFlash(HomeButton* fresh) {
  if (fresh_) fresh_->SetFlash(false);
  fresh_ = fresh;
  if (fresh) fresh->SetFlash(true);
}

Task<> PlayerUI::Introduce(std::vector<HomeEntry> open, std::stop_token stop) {
  constexpr double kApart = 60;  // seconds: the first levels bring a button or two every few minutes
  const Clock& clock = Run::Get<Clock>();
  for (const HomeEntry& entry : open) {
    if (IsKnown(entry.name)) continue;
    while (clock.Time() < nextNews_) co_await NextFrame(stop);
    Remember(entry.name, false);
    Find(entry.name)->SetActive(true);
    LetFlash(Get(entry.name));
    const auto purpose = [entry] { return IsKnown(entry.name) ? Phrase() : entry.Purpose(); };
    // Once is enough, also for whoever finds another way there.
    if (!co_await Tell(entry.name, purpose, stop)) continue;
    Remember(entry.name, true);
    nextNews_ = clock.Time() + kApart;
  }
}

// --- The counters ---

void PlayerUI::BindCounters() {
  const ResourceBars* bars = Counters();
  if (!bars) return;
  const auto bind = [this](const ResourceBarBase& counter, std::string_view view, std::any context) {
    Box* area = Box::Create("button", counter.object);
    area->Stretch();
    auto* button = area->object->Add<Button>();
    button->skin.clear();
    Bind(*button, view, std::move(context));
  };
  bind(*bars->people, "PeopleInfoBubble", {});
  bind(*bars->coin, "RechargeStoreDialog",
       RechargeStoreDialogContext{ShopPage::Resource, ShopItemType::Gold});
  bind(*bars->diamond, "RechargeStoreDialog",
       RechargeStoreDialogContext{ShopPage::Resource, ShopItemType::Gem});
  bind(*bars->crystal, "RechargeStoreDialog",
       RechargeStoreDialogContext{ShopPage::Resource, ShopItemType::Crystal});
}

Hold PlayerUI::ShowCrystal() {
  ResourceBars* bars = Counters();
  return bars ? bars->ShowCrystal() : Hold();
}

// --- Making room ---

std::vector<std::pair<Object*, PlayerUIState>> PlayerUI::Parts() const {
  std::vector<std::pair<Object*, PlayerUIState>> parts{{object, PlayerUIState::Whole}};
  if (const ResourceBars* bars = Counters()) {
    for (Object* part : {bars->level->object, bars->levelButton->object, bars->people->object})
      parts.emplace_back(part, PlayerUIState::Counters);
    for (Object* part : {bars->coin->object, bars->diamond->object, bars->crystal->object})
      parts.emplace_back(part, PlayerUIState::Money);
  }
  return parts;
}

void PlayerUI::TakeTouches(PlayerUIState state) const {
  for (const auto& [part, last] : Parts()) part->GetOrAdd<Group>()->takesTouches = state <= last;
}

void PlayerUI::LateUpdate() {
  PlayerUIState state = Run::Get<TheUI>().State();
  // Buttons that are there go with the window that tells of the level. Others would come for a moment only.
  if (state_ != PlayerUIState::Whole && GameManager::LevelModule().IsAboutToTell())
    state = std::max(state, PlayerUIState::Counters);
  const bool waits = state > state_ ? WindowMotion::IsAnyToCome() : WindowMotion::AreControlsLeaving();
  waits ? TakeTouches(state) : SetState(state);
}

void PlayerUI::SetState(PlayerUIState state, bool atOnce) {
  TakeTouches(state);
  if (std::exchange(state_, state) == state) return;
  for (const auto& [part, last] : Parts()) {
    Group* group = part->GetOrAdd<Group>();
    Tween::KillAll(group);
    Tween::To<&Group::alpha>(group, state <= last ? 1 : 0, atOnce ? 0 : kFadeSeconds, {.unscaled = true});
  }
}

}  // namespace game
