/*
 * Builds the home screen from the table of entries and keeps it in step with the player's level,
 * the lessons and the open windows. Start makes all buttons hidden; a refresh then shows those
 * that are open and have come, while Introduce brings the remaining new ones singly, with a bubble
 * that says what they are for. Bubbles share hint_ and wait for their turn, so that two never
 * stand at once. LateUpdate asks TheUI each frame how much may be seen, and fades the screen and
 * the counters accordingly.
 */
#include "game/scene/hud/PlayerUI.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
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
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/scene/hud/HomeButton.h"
#include "game/shell/GameManager.h"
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

// Null while the home screen has none.
ResourceBars* Counters() {
  // The coin counter is the way in: the set of all counters is found from it, upwards through its
  // parents.
  const ResourceBarBase* coins =
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  return coins ? coins->object->GetInParent<ResourceBars>() : nullptr;
}

// That of a button or of anything in it, or null.
const RedPointUI* ShownPoint(const Object& part) {
  // An inactive part ends the search for everything below it, so a dot in a hidden button doesn't
  // count.
  if (!part.Active()) return nullptr;
  const auto* point = part.GetExact<RedPointUI>();
  if (point && point->redCount->object->ActiveSelf()) return point;
  // Depth first: the first shown point wins, and numbers of several points aren't added up.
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
  // Alpha is below 1 both while LateUpdate still waits for a window to leave and during the fade
  // itself. Without a Group nothing can fade, and the answer is false.
  const Group* shown = screen && screen->object->Active() ? screen->object->Get<Group>() : nullptr;
  return shown && shown->alpha < 1 && Run::Get<TheUI>().State() == PlayerUIState::Whole;
}

// The entries have to be there first, as everything after them finds its buttons by name. Both
// tasks at the end run on the stop token of Life().
void PlayerUI::Start() {
  for (const HomeEntry& entry : HomeEntry::All()) Add(entry);
  BindCounters();
  WatchFeatures();
  WatchSigns();
  Forget(CheckActivityBubble(Life()));
  Forget(Introduce(Life()));
}

void PlayerUI::WatchFeatures() {
  subscriptions_ += Subscribe<EventModuleUnlock>([this](const EventModuleUnlock&) { RefreshLevelUnLock(); });
  subscriptions_ += Subscribe<EventSkipGuideEnd>([this](const EventSkipGuideEnd&) { RefreshLevelUnLock(); });
  subscriptions_ += Subscribe<EventGuideStart>([this](const EventGuideStart& step) {
    // A lesson may need a button before its level. This shows it whatever IsShown says, but only
    // until the next refresh, which decides anew.
    for (const auto& [entry, shown] : entries_) {
      if (entry.guide.id == step.id && entry.guide.subId == step.subId) shown->SetActive(true);
    }
  });
  // What was unlocked before the subscriptions sent no event that they could hear, so the first
  // look is taken here.
  RefreshLevelUnLock();
}

void PlayerUI::WatchSigns() {
  subscriptions_ += Subscribe<PlayerUIButtonEffectEvent>([this](const PlayerUIButtonEffectEvent& effect) {
    if (HomeButton* button =
            Get(effect.type == PlayerUIButtonEffect::TraderFlash ? "tradingBtn" : "harborBtn"))
      button->SetFlash(effect.isOn, kOrderBeats);
  });
  Listen<EventScored>([this](const EventScored& deed) {
    // The gain flies to the menu if the button is folded, but still carries the icon of the button
    // itself.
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
  // Also entries without a button are kept, so that Find and the refresh reach them; the rest of
  // this method is for buttons only.
  entries_.push_back({entry, made});
  if (!isButton) return;
  Button& button = *made->Get<HomeButton>()->button;
  button.sprite = entry.icon;
  made->Get<HomeButton>()->label->Set(LanguageHelper::Text(entry.NameKey()));
  button.object->name = entry.name;  // for the statistics
  // A tap counts as knowing the button. Introduce then gets an empty phrase for it and says
  // nothing more.
  button.onClick.Add([this, entry] {
    entry.Remember(true);
    if (fresh_ == Get(entry.name)) LetFlash(nullptr);
  });
  if (entry.waiting) made->Get<HomeButton>()->Follow(entry, entry.waiting);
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
  // The search begins at the parent, or the button would find its own HomeButton and pass for a
  // menu. SideColumn hangs folded buttons below the menu's button, which is how the menu is found
  // from there.
  auto* menu = button ? button->Parent()->GetInParent<HomeButton>() : nullptr;
  return menu ? menu->object : button;
}

std::optional<int> PlayerUI::News(const Object& button) {
  // A shown dot goes before a flash. Text that doesn't begin with a number gives 0: "12" is 12,
  // "!" is 0.
  if (const RedPointUI* point = ShownPoint(button)) return std::atoi(point->redCount->text.Str().c_str());
  const auto* home = button.GetExact<HomeButton>();
  const bool calls = (home && home->flash->Active()) || button.GetExact<GiftButton>();  // an offer soon ends
  // 0 is still news: callers have to test whether there is a value, not the value.
  return calls ? std::optional(0) : std::nullopt;
}

// The work is left to a task that waits for loading to end, so a caller can't count on the buttons
// having changed when this returns.
void PlayerUI::RefreshLevelUnLock() { Forget(RefreshWhenLoaded(Life())); }

Task<> PlayerUI::RefreshWhenLoaded(std::stop_token stop) {
  while (Run::Get<Situation>().isLoading) co_await NextFrame(stop);
  // Whoever has played elsewhere knows what is there.
  const bool isFirstLook = std::ranges::none_of(HomeEntry::All(), &HomeEntry::HasCome);
  // isFirstLook has to be settled before this loop: the first Remember in it would make HasCome
  // true and change the answer for the entries after it.
  for (const auto& [entry, shown] : entries_) {
    // In a menu they crowd nothing, and they have to be there as soon as they fold behind it.
    const bool comesAtOnce = isFirstLook || entry.Purpose().empty() || HomeEntry::HaveMenus();
    // On the first look the entry is remembered as known, so Introduce leaves it alone. Later it
    // has come but isn't known yet.
    if (comesAtOnce && entry.IsShown() && !entry.HasCome()) entry.Remember(isFirstLook);
    // An open entry that doesn't come at once stays hidden here, until Introduce has remembered it
    // and shown it.
    shown->SetActive(entry.IsShown() && entry.HasCome());
  }
}

// --- What taps do ---

void PlayerUI::Bind(Button& button, std::string_view view, std::any context) {
  // The pattern is looked up at the tap, and its type decides what opens. The view's name is kept
  // as a string_view, so its text has to outlive the subscription, as literals and the names in
  // the table do.
  subscriptions_ += button.onClick.Subscribe([&button, view, context] {
    const Object* pattern = Run::Get<Views>().Pattern(view);
    if (!pattern) return;
    if (pattern->Get<UI::Dialog>()) {
      // Only dialogs receive the context; for bubbles and panels it is dropped.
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
  // Switching off starts no countdown; whether the button then goes is up to its entry in the
  // refresh.
  if (button && isOn) button->GiftCountdown(expireTime, giftPackageId);
  RefreshLevelUnLock();
}

void PlayerUI::DragonGiftUI() {
  if (auto* button = Get<DragonGiftButton>("dragonGiftButton")) button->GiftCountdown();
  RefreshLevelUnLock();
}

void PlayerUI::SetIsLandUI(bool on) {
  if (auto* panel = Run::Get<TheUI>().GetPanel<IsLandUi>()) {
    panel->object->SetActive(on);
    if (on) panel->Init();
  }
  if (Object* vitality = Find("vitalityBut"); vitality && on) vitality->SetActive(false);
  // The button isn't simply switched on again: the refresh brings it back only if it is open to
  // the player.
  if (!on) RefreshLevelUnLock();
}

Vec2 PlayerUI::GetChatBtnPosition() const {
  const Object* button = Find("chatBtn");
  return button ? Vec2(object->ToLocal(button->Position())) : Vec2(0);
}

Task<> PlayerUI::CheckActivityBubble(std::stop_token stop) {
  co_await Run::Get<SplashPanel>().Gone(stop);
  co_await Delay(4, stop);  // the player looks round
  // The news is passed as a function, since Tell may wait long for its turn and should say what is
  // true then.
  co_await Tell(
      Interruption::Detour, "activityBtn", [] { return GameManager::ActivityModule().News(); }, stop);
}

Task<> PlayerUI::AwaitTurn(Interruption what, std::stop_token stop) {
  while (hint_ || !Run::Get<Attention>().IsFreeFor(what) || !MaySpeak(what)) co_await NextFrame(stop);
}

// What a new button is for takes turns with the fairy's lessons, or one that nobody follows would hold it up.
bool PlayerUI::MaySpeak(Interruption what) {
  using enum OneSpeaker::Rank;
  // Only news of a button gets the rank of a lesson; everything else here speaks as a remark.
  return Run::Get<OneSpeaker>().MaySpeak(*object, what == Interruption::News ? Lesson : Remark);
}

Task<bool> PlayerUI::Tell(Interruption what, std::string_view name, std::function<Phrase()> words,
                          std::stop_token stop) {
  constexpr double kGlance = 1;  // seconds
  // Each showing is timed by itself, not added up: closed after 0.4 seconds, whatever closed it,
  // the bubble comes again; after 1.2 it is done.
  for (double seen = 0; seen < kGlance;) {
    co_await AwaitTurn(what, stop);
    // Button and words are asked for after the wait, and again for each showing: meanwhile the
    // button may have been folded or hidden, or the news may be gone.
    Object* button = FindInSight(name);
    const Phrase news = words();
    if (!button || !button->Active() || news.empty()) co_return false;
    using enum CommonBaseBubble::Side;
    // Beside a row the bubble stands above the button, so that it doesn't cover the neighbours; at
    // both columns it takes the Left side.
    const bool isInARow =
        !button->IsChildOf(places[HomeEntry::Left]) && !button->IsChildOf(places[HomeEntry::Right]);
    hint_ = ActivityBubble::CreateBubble(*button, news, isInARow ? Up : Left);
    const double since = Run::Get<Clock>().Time();
    do {
      // The answer isn't used: a bubble that is up stays until hint_ is empty.
      MaySpeak(what);
      co_await NextFrame(stop);
    } while (hint_);
    seen = Run::Get<Clock>().Time() - since;
  }
  co_return true;
}

// --- New buttons ---

void PlayerUI::LetFlash(HomeButton* fresh) {
  // The old button stops before the new one starts, so at most one flashes through here. Given the
  // same button again, its flash starts anew.
  if (fresh_) fresh_->SetFlash(false);
  fresh_ = fresh;
  if (fresh) fresh->SetFlash(true);
}

Task<> PlayerUI::Introduce(std::stop_token stop) {
  constexpr double kBetweenLooks = 0.5;  // seconds
  // Entries without a feature count as level 0 and so come before all that a level brings.
  const auto levelOf = [](const Shown& button) {
    const UnlockModuleType feature = button.entry.feature;
    return feature == UnlockModuleType::None ? 0 : GameManager::UnlockControlModule().UnlockLevel(feature);
  };
  for (;;) {
    // The pause stands at the head of the loop so that each "continue" below passes through it too
    // and can't spin within one frame.
    co_await Delay(kBetweenLooks, stop);
    std::vector<Shown> fresh;
    std::ranges::copy_if(entries_, std::back_inserter(fresh), [](const Shown& button) {
      return button.entry.IsShown() && !button.entry.IsKnown();
    });
    // The lowest level goes first, and among equals the order of the table: of levels 7, 5 and 5
    // it takes the first 5.
    const auto next = std::ranges::min_element(fresh, {}, levelOf);
    if (next == fresh.end()) continue;
    co_await AwaitTurn(Interruption::News, stop);
    const HomeEntry entry = next->entry;
    // The wait for a turn can be long. The player may have tapped the button by now, or it may no
    // longer be open, so both are checked again.
    if (!entry.IsShown() || entry.IsKnown()) continue;
    // This has to come before the button is shown: a refresh hides whatever hasn't come, and one
    // in between would take it away again.
    entry.Remember(false);
    next->object->SetActive(true);
    LetFlash(Get(entry.name));
    // Once is enough, also for whoever finds another way there.
    const auto purpose = [entry] { return entry.IsKnown() ? Phrase() : entry.Purpose(); };
    // False also when the player tapped the button in the meantime; the tap has then remembered it
    // already.
    if (!co_await Tell(Interruption::News, entry.name, purpose, stop)) continue;
    entry.Remember(true);
    Run::Get<Attention>().HaveMetNews();
  }
}

// --- The counters ---

void PlayerUI::BindCounters() {
  const ResourceBars* bars = Counters();
  if (!bars) return;
  const auto bind = [this](const ResourceBarBase& counter, std::string_view view, std::any context) {
    // A box stretched over the counter takes the tap and goes through the same Bind as the
    // entries' buttons.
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
  // Without counters the caller gets an empty Hold and needs no check of its own.
  return bars ? bars->ShowCrystal() : Hold();
}

// --- Making room ---

std::vector<std::pair<Object*, PlayerUIState>> PlayerUI::Parts() const {
  // A part is in sight while state <= last, so the states have to be declared from the fullest
  // screen to the barest. At Counters the screen itself goes and all counters stay; at Money only
  // coins, diamonds and crystals do.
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
  // A finger may still be on its way to a button that fades behind a window which has opened by itself.
  const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
  // While the top window doesn't take input yet, touches stay as they were. LateUpdate comes back
  // here every frame, so the change is made up for as soon as the window does.
  if (window && !window->object->Get<Canvas>()->takesInput) return;
  for (const auto& [part, last] : Parts()) part->GetOrAdd<Group>()->takesTouches = state <= last;
}

void PlayerUI::LateUpdate() {
  // While a level is about to be told, a screen that is away comes back no further than its
  // counters: Whole becomes Counters, and Money stays Money.
  PlayerUIState state = Run::Get<TheUI>().State();
  // Buttons that are there go with the window that tells of the level. Others would come for a moment only.
  if (state_ != PlayerUIState::Whole && GameManager::LevelModule().IsAboutToTell())
    state = std::max(state, PlayerUIState::Counters);
  // Hiding more waits for windows still to come, showing more for controls still leaving.
  // Meanwhile state_ keeps its old value, so the next frame compares again.
  const bool waits = state > state_ ? WindowMotion::IsAnyToCome() : WindowMotion::AreControlsLeaving();
  waits ? TakeTouches(state) : SetState(state);
}

void PlayerUI::SetState(PlayerUIState state, bool atOnce) {
  // This goes before the early return on purpose: with an unchanged state it still has to run, as
  // an earlier call may have left the touches alone because of a window.
  TakeTouches(state);
  if (std::exchange(state_, state) == state) return;
  for (const auto& [part, last] : Parts()) {
    Group* group = part->GetOrAdd<Group>();
    // A fade that is still running would pull at the same alpha; the new one goes on from wherever
    // it had got to.
    Tween::KillAll(group);
    // Unscaled, so that the fade keeps its length when game time is slowed or stopped.
    Tween::To<&Group::alpha>(group, state <= last ? 1 : 0, atOnce ? 0 : kFadeSeconds, {.unscaled = true});
  }
}

}  // namespace game
