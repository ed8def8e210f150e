/*
 * Shows short messages over the game: a toast with a text, and banners that slide in from the
 * upper edge for awards, popups and news of other people. Awake subscribes to the events that
 * bring them. A toast is started at once; a banner needs room, and waits for it in popups_ or
 * news_, where Update takes news first. One banner is out at a time, from SlideIn through
 * SlideOutAfter to LetGo, with shownBanner_ naming it and told_ holding the news on it. LateUpdate
 * moves the toast or takes it away as windows open.
 */
#include "game/app/TipManager.h"

#include "engine/core/EventBus.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Seen.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/AchievementConfig.h"
#include "game/events/AchievementsDataManager.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/scene/Attention.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/Words.h"

namespace game {

VIEW(ProductHelpPopup, ComPopupBase)
VIEW(TipManager, View)

namespace {

constexpr float kToastStart = 14, kToastEnd = 20;  // it rises from there to there

const AchievementConfig& Achievements() {
  return *GameManager::ConfigModule().newConfigTable.achievementConfig;
}

// What the player is busy with: the button, the thing or as much of the island as a finger covers that they
// have touched last, and the plots that they sow or harvest.
std::vector<Rect> PlacesOfWork() {
  const Vec2 at = Run::Get<Seen>().LastPress();
  // A finger covers a tenth of the window's height here: at 1000 pixels that is a square of 100
  // with the press in its middle.
  const float finger = Run::Get<Canvases>().Window().y / 10;
  std::vector<Rect> places{{at.x - finger / 2, at.y - finger / 2, finger, finger}};
  std::vector<const Object*> things = PlantBaseDialog::PlotsAtWork();
  if (const SelectableBase* touched = Run::Get<PlayerControlsMouse>().GetCurSelectObject())
    things.push_back(touched->object);
  for (const Object* thing : things)
    if (const auto place = PlaceOfThing(thing)) places.push_back(*place);
  for (const Object* met : UIUtil::GetResultsByPos(at))
    if (met->Get<Button>()) places.push_back(Box::Of(met)->OnScreen());
  return places;
}

// Also below a window.
bool IsFarmInSight() {
  const GamePlayScenes& scenes = Run::Get<GamePlayScenes>();
  return !scenes.IsAnyPlayed() && !scenes.backFlag && !Run::Get<SplashPanel>().CoversScreen() &&
         !Run::Get<CloudMaskUI>().IsCovering() && (IsVisiting() || !Run::Get<OpenThings>().IsPlaceInFront());
}

// What the player may read in place of the island, and the clouds on the way to another place.
int CountWindows() {
  // Each flag adds 0 or 1: two dialogs and an open chat without clouds make 3. LateUpdate compares
  // the number with the one before, PlaceToast with zero.
  return GameManager::UIModule().GetDiaLogCount() + Run::Get<TheUI>().IsChatOpen() +
         Run::Get<CloudMaskUI>().IsCovering();
}

// How long a text stands still, at least: those that are longer than a glance takes are read to their end. A
// Chinese character has three bytes, and takes as long as three letters.
float ReadingSeconds(const Phrase& text) {
  constexpr float kBytesPerSecond = 20, kRise = 1.2f, kGlance = 0.5f;
  // 60 bytes, or 20 Chinese characters, give 60 / 20 - 1.2 = 1.8 seconds. The 1.2 seconds are
  // those of the rise in ShowTip, when the text can be read already. Up to 34 bytes the glance of
  // 0.5 applies.
  return std::max(kGlance, float(text.Str().size()) / kBytesPerSecond - kRise);
}

// Who is called has to make up their mind first, and would look for the place in vain afterwards.
float SecondsFor(const PeopleNews& news) { return news.kind->isCall ? 15 : 7; }

// --- How banners slide ---

constexpr float kWide = 1.05f;

// In its place, or above the screen.
float HeightOf(const Object& banner, bool isIn) {
  const float height = Box::Of(&banner)->Size().y, above = (Box::Of(banner.Parent())->Size().y + height) / 2;
  // Measured from the middle of the parent: for a banner of 100 in a parent of 800, above is 450
  // and the place inside is 346, which leaves 4 between the two upper edges.
  return isIn ? above - height - 4 : above;  // never lower, where a window has its title
}

Tween SlideTo(Object& banner, float height, float width, float seconds, Ease ease) {
  return Tween::Together(&banner, {Tween::Move(&banner, {0, height, 0}, seconds, {.ease = ease}),
                                   Tween::Scale(&banner, Vec3(width, 1, 1), seconds, {.ease = ease})});
}

}  // namespace

void ProductHelpPopup::InitData(const std::any& data) {
  const auto* help = std::any_cast<ProductHelpPopupData>(&data);
  // any_cast on a pointer gives null for another type, and the popup then keeps what it showed.
  if (!help) return;
  itemIcon->sprite = help->ItemId ? ItemArt::GetItemSprite(help->ItemId) : help->Icon;
  ShowCount(help->ItemNum);
  look->SetCurrentState(help->Closer.empty() ? "Plain" : "Closer");
  friendship->Set(help->Closer);
  fromUserTip->Set(LanguageHelper::Text(help->Tip));
  ShowNames(help->FromUserName);
  fromUserIcon->sprite = help->FromUserIcon;
}

void ProductHelpPopup::ShowNames(const std::string& names) {
  constexpr float kUsual = 510, kBeside = 220;
  fromUserName->Set(names);
  // The row is laid out before its width is read. A row of 250 gives 470, so the banner stays at
  // 510; one of 400 widens it to 620.
  who->Apply();
  Box& banner = *Box::Of(object);
  banner.SetSize({std::max(kUsual, kBeside + Box::Of(who->object)->Size().x), banner.Size().y});
}

void ProductHelpPopup::ShowCount(int count) {
  itemNum->Set(fmt::format("x{}", count));
  itemNum->object->SetActive(count > 1);
}

void TipManager::Awake() {
  tipCanvasGroup->object->SetActive(false);
  achievementCanvasGroup->object->SetActive(false);
  subscriptions_ +=
      Subscribe<EventTipMessage>([this](const EventTipMessage& event) { ShowTip({event.Message}, 0); });
  subscriptions_ += Subscribe<EventTipMessageOnce>([this](const EventTipMessageOnce& event) {
    // Dropped while a toast is still up, so a repeated message doesn't start it again.
    if (!tipCanvasGroup->object->Active()) ShowTip({event.Message}, 1);
  });
  subscriptions_ += Subscribe<Celebration::News>([this](const Celebration::News& news) {
    constexpr float kAdmired = 2, kStands = 1;
    if (news.thing && !news.text.empty()) Run::Get<Attention>().Hush(kAdmired);
    ShowTip(news, kStands);  // it goes with the last paper: whoever speaks next waits for both
    if (!celebration->Begin(news)) return;
    // Paper falls behind all other windows: they are there to be read.
    OpenThings::LayOver(news.thing ? nullptr : Run::Get<OpenThings>().Top(),
                        *celebration->object->Parent()->GetOrAdd<Canvas>());
  });
  starPre->object->SetActive(false);
  subscriptions_ += Subscribe<AchievementPopup>([this](const AchievementPopup& event) {
    OnceThereIsRoom([this, event] { OnEventAchievementPopup(event); });
  });
  subscriptions_ += Subscribe<NewMedalPopup>([this](const NewMedalPopup& event) {
    OnceThereIsRoom([this, id = event.MedalId] { OnNewMedal(id); });
  });
  subscriptions_ += Subscribe<ComPopupData>(
      [this](const ComPopupData& event) { OnceThereIsRoom([this, event] { ShowPopup(event); }); });
  subscriptions_ += Subscribe<PeopleNews>([this](PeopleNews news) {
    // News that belongs with the banner now out is added to it, and its stay starts anew.
    // Otherwise it takes in a waiting one that it belongs with, if there is one, and goes to the
    // front of the queue, where Update finds it.
    if (told_ && told_->IsToldWith(news)) {
      told_->Add(news);
      productHelp->ShowNames(told_->Names());
      productHelp->ShowCount(told_->Gain().num);
      return SlideOutAfter(SecondsFor(news));
    }
    const auto same =
        std::ranges::find_if(news_, [&](const PeopleNews& one) { return one.IsToldWith(news); });
    if (same != news_.end()) {
      news.Add(*same);
      news_.erase(same);
    }
    news_.push_front(news);
  });
}

bool TipManager::IsLaneClear() const {
  return IsFarmInSight() &&
         !Run::Get<ResourceAnimController>().IsCountingIn(PlaceOf(0, Box::Of(productHelp->object)->Size()));
}

bool TipManager::HasRoom() const {
  return IsLaneClear() && Run::Get<Attention>().IsFreeFor(Interruption::Notice);
}

void TipManager::OnceThereIsRoom(std::function<void()> tell) {
  // HideBanner leaves shownBanner_ as it is, so a news banner counts as kept through the 0.8
  // seconds of LetGo too. An award or another popup is replaced at once.
  const bool isKept = bannerButton->object->Active() && shownBanner_ == productHelp->object;
  if (HasRoom() && !isKept) return tell();
  popups_.push_back(std::move(tell));
}

void TipManager::Update() {
  constexpr int64_t kReached = 4, kFresh = 12;  // seconds
  constexpr double kBetweenLooks = 0.1;         // as the badges that count the same things
  const double frame = Run::Get<Clock>().UnscaledTime();
  if (frame < nextLook_) return;
  nextLook_ = frame + kBetweenLooks;
  const int64_t now = DateUtil::NewDate();
  // A news banner goes early when its lane is taken or its news no longer waits. Out for less than
  // 4 seconds, it returns to the queue with a new time: after 3 seconds it may come again, after 4
  // it doesn't.
  if (told_ && !(IsLaneClear() && told_->IsWaiting())) {
    if (now - toldAt_ < kReached) news_.emplace_back(*told_).heard = now;
    told_.reset();
    SlideOutAfter(0);
  }
  // The button stays active until the tween in LetGo has run out, so nothing from the queues comes
  // before that.
  if (bannerButton->object->Active() || !HasRoom()) return;
  std::erase_if(news_, [&](const PeopleNews& one) {
    // News older than 12 seconds is dropped if other news was told in the last 12. Heard 20
    // seconds ago, it goes if the last telling was 5 seconds ago and may stay if that was 30.
    const bool hadToWait = now - one.heard > kFresh && now - toldAt_ <= kFresh;
    return hadToWait || !one.IsWaiting();
  });
  // Heaviest first. Equal weights keep their order in the queue, where the newest stands in front
  // because it came by push_front.
  std::ranges::stable_sort(news_, std::greater(), &PeopleNews::Weight);
  if (!news_.empty()) {
    const PeopleNews next = news_.front();
    news_.pop_front();
    // Before told_ is set, because SlideIn calls HideBanner, which clears told_.
    ShowNews(next);
    told_ = next;
    toldAt_ = now;
  } else if (!popups_.empty()) {
    const std::function<void()> tell = std::move(popups_.front());
    popups_.pop_front();
    tell();
  }
}

// down and size are in canvas units, the result is in pixels with y at the lower edge. With 1600
// pixels for 800 units, unit is 2, and a box 50 high at down 100 lies from 200 to 300 pixels below
// the top.
Rect TipManager::PlaceOf(float down, Vec2 size) const {
  const Rect window = Box::Of(object)->OnScreen();
  const float unit = window.height / Box::Of(object)->Size().y;  // in pixels
  return {window.Center().x - unit * size.x / 2, window.Top() - unit * (down + size.y), unit * size.x,
          unit * size.y};
}

float TipManager::Clearest(float first, Vec2 size, const std::vector<Rect>& kept) const {
  constexpr float kStep = 10, kEdge = 8;
  const float lowest = Box::Of(object)->Size().y - size.y - kEdge;
  // Steps of 10 with lowest as the last one: from 126 to a lowest of 692 the places are 126, 136
  // and so on to 686, then 692. The list is never empty, and seen has the same order, so the index
  // fits both.
  std::vector<float> places{first};
  while (places.back() < lowest) places.push_back(std::min(places.back() + kStep, lowest));
  std::vector<Rect> seen;
  for (const float down : places) seen.push_back(PlaceOf(down, size));
  Sights sights = Sights::Beside(*object);
  for (const Object* canvas : OtherCanvases(*object)) AddButtons(*canvas, sights.buttons);
  std::ranges::copy(kept, std::back_inserter(sights.kept));
  return places[sights.Clearest(seen)];
}

// The button lies at the resting place from the start and doesn't slide, so it can be tapped while
// the banner moves.
void TipManager::PlaceButton() {
  bannerButton->GetBox().SetSize(Box::Of(shownBanner_)->Size());
  bannerButton->object->SetLocalPosition({0, HeightOf(*shownBanner_, true), 0});
}

// The first popup with the event's type is filled and slid in; returning false ends the search.
// Without a match nothing is shown.
void TipManager::ShowPopup(const ComPopupData& event, std::function<void()> onTap, float holdSeconds) {
  object->ForEach<ComPopupBase>(
      [&](ComPopupBase* popup) {
        if (popup->GetTipType() != event.tipType) return true;
        popup->InitData(event.Data);  // which may change its size
        SlideIn(*popup->object->GetOrAdd<Group>(), onTap, holdSeconds);
        return false;
      },
      true);
}

void TipManager::ShowNews(const PeopleNews& news) {
  const auto follow = [this, news] {
    HideBanner();
    news.Follow();
  };
  const ItemConf gain = news.Gain();
  ShowPopup({TipType::ProductHelp, ProductHelpPopupData{.ItemId = gain.id,
                                                        .ItemNum = gain.num,
                                                        .FromUserName = news.Names(),
                                                        .FromUserIcon = FaceOf(news.who),
                                                        .Tip = news.kind->text,
                                                        .Icon = std::string(news.kind->icon),
                                                        .Closer = news.closer}},
            follow, SecondsFor(news));
  // After ShowPopup, since InitData puts the general tip in the same field.
  if (!news.said.empty()) productHelp->fromUserTip->Set(news.said);
}

void TipManager::LateUpdate() {
  Run::Get<OneSpeaker>().Choose();
  if (!tipCanvasGroup->object->Active()) return;
  Run::Get<OneSpeaker>().MaySpeak(*tipCanvasGroup->object, OneSpeaker::Rank::Message);
  // It goes with what it was said of as a window opens over that, unless both have come at the same moment.
  // When one closes, it stays where it is being read.
  const int windows = CountWindows();
  // exchange stores the new number and returns the old: going from 1 to 2 covers the toast, going
  // from 2 to 1 doesn't.
  const bool isCovered = windows > std::exchange(below_, windows);
  // ShowTip starts at a scale of 0.2 and the tween ends at 1, so a smaller scale marks a toast
  // that has just come.
  const bool isNew = tipCanvasGroup->object->LocalScale().x < 1;
  if (isCovered && (praised_ || !isNew)) {
    toast_.Kill();
    return tipCanvasGroup->object->SetActive(false);
  }
  if (isNew || praised_ || HidesTitle()) PlaceToast();  // what is praised moves with the view
}

bool TipManager::HidesTitle() const {
  const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
  const Rect place = Box::Of(layoutRect->object)->OnScreen();
  bool isHidden = false;
  if (window)
    window->object->ForEach<Text>([&](const Text* text) {
      // Each text overwrites the result, and the search stops at the first title that is hidden,
      // so true is never overwritten.
      isHidden = text->skin == "title" && text->GetBox().OnScreen().Overlaps(place);
      return !isHidden;
    });
  return isHidden;
}

void TipManager::ShowTip(const Celebration::News& news, float holdSeconds) {
  if (news.text.empty()) return;
  textDescrip->Set(news.text);
  prizePlace->SetActive(!news.picture.empty());
  prize->sprite = news.picture;
  praised_ = news.thing;
  praisedAt_ = news.place;
  tipCanvasGroup->object->Get<StateRoot>()->SetCurrentState(praised_ ? "Board" : "Note");
  // PlaceToast reads the size, so the layout has to be done by then.
  layoutRect->Apply();

  // The old tween would hide the new toast at its end.
  toast_.Kill();
  Object* toast = tipCanvasGroup->object;
  Run::Get<BubbleRoom>().board = praised_ ? toast : nullptr;
  toast->SetActive(true);
  PlaceToast();
  tipCanvasGroup->alpha = 0;
  const float after = Run::Get<OneSpeaker>().IsSilent() ? 0 : OneSpeaker::kFarewell;
  toast->SetLocalPosition({0, kToastStart, 0});
  toast->SetLocalScale(0.2f);
  // After the first pause come 1.2 seconds of rising, then the longer of holdSeconds and the
  // reading time, then 1 second of fading. With 60 bytes and no hold that is 1.2 + 1.8 + 1 = 4
  // seconds.
  toast_ = Tween::Chain(
      toast,
      {Tween::Pause(after),
       Tween::Together(toast, {Tween::To<&Group::alpha>(tipCanvasGroup.Get(), 1, 0.04f),
                               Tween::Scale(toast, 1, 0.12f), Tween::Move(toast, {0, kToastEnd, 0}, 1.2f)}),
       Tween::Pause(std::max(holdSeconds, ReadingSeconds(news.text))),
       Tween::To<&Group::alpha>(tipCanvasGroup.Get(), 0, 1, {.ease = Ease::InCubic})},
      {.unscaled = true, .onComplete = [toast] { toast->SetActive(false); }});
}

// --- Banners ---

void TipManager::OnEventAchievementPopup(const AchievementPopup& event) {
  static constexpr const char* kStages[] = {"",   " I",  " II",  " III",  " IV",
                                            " V", " VI", " VII", " VIII", " IX"};
  if (!GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::CityHall)) return;
  const AchievementConfData* task = Achievements().GetAchievementConfData(event.AchievementTaskId);
  if (!task) return;
  // max turns a negative stage into 0, which has no numeral, and the remainder keeps the index
  // within the ten entries.
  ShowAward(LanguageHelper::Text(task->name) + kStages[std::max(task->medalStage, 0) % 10],
            task->imagePathNew, event.StarNum);
  lastTaskId_ = event.AchievementTaskId;
}

void TipManager::OnNewMedal(int medalId) {
  const MedalInfoConfData* medal = NewMedalModel::GetMedalInfoConfData(medalId);
  const ws::MedalInfoV2* held =
      GameManager::AchievementsDataManager().medals.GetMedalInfoV2ByMedalId(medalId);
  if (!medal || !held) return;
  const int stage = AchievementsDataManager::GetMedalStage(*held);
  ShowAward(NewMedalModel::TextOf(*medal, stage), NewMedalModel::GetMedalStageIcon(medalId, stage, true), 0);
}

void TipManager::OnClickAchievementPopup() const {
  if (Run::Get<Situation>().IsInGuide()) return;
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement,
                             GameManager::AchievementsDataManager().GetAchievementIdByTaskId(lastTaskId_));
}

void TipManager::ShowAward(Phrase name, std::string icon, int stars) {
  nameText->Set(std::move(name));
  taskIcon->sprite = std::move(icon);
  // The stars of the award before go first, or the new ones would be added to them.
  for (Object* star : starParent->Children()) star->DestroyNow();
  for (int i = 0; i < stars; ++i) Object::Instantiate(*starPre->object, starParent)->SetActive(true);
  starParent->SetActive(stars > 0);
  SlideIn(*achievementCanvasGroup, [this] { OnClickAchievementPopup(); });
}

void TipManager::HideBanner() {
  banner_.Kill();
  bob_.Kill();
  iconPanel->SetLocalPosition(Vec3(0));
  if (shownBanner_) shownBanner_->SetActive(false);
  bannerButton->object->SetActive(false);
  told_.reset();
}

// The toast stands over the praised thing if no window is open, else beside a given point, else
// where Clearest finds a place. The size includes the 6 units of the rise.
void TipManager::PlaceToast() {
  constexpr float kCounters = 126, kTitles = 76, kEdge = 2;  // so far down are those, and titles of windows
  below_ = CountWindows();
  const Vec2 size = Box::Of(layoutRect->object)->Size() + Vec2(0, kToastEnd - kToastStart);
  const Rect window = Box::Of(object)->OnScreen();
  const Vec2 screen = Box::Of(object)->Size();
  Vec2 place(0, kCounters);  // of its upper edge
  if (const auto thing = below_ > 0 ? std::nullopt : PlaceOfThing(praised_)) {
    const Vec2 above =
        Vec2(thing->Center().x - window.Center().x, window.Top() - thing->Top()) * (screen.y / window.height);
    const float side = std::max(0.f, (screen.x - size.x) / 2);
    place = {std::clamp(above.x, -side, side),
             std::clamp(above.y - size.y, kCounters, screen.y - size.y - kEdge)};
  } else if (praisedAt_) {
    constexpr float kApart = 70;
    const float unit = screen.y / window.height, x = (praisedAt_->x - window.Center().x) * unit;
    // On the side towards the middle, its near edge 70 from the point: for x = 200 and a width of
    // 300 the centre is 200 - 220 = -20 and the right edge 130.
    place = {x + (x > 0 ? -1.f : 1.f) * (kApart + size.x / 2),
             (window.Top() - praisedAt_->y) * unit - size.y / 2};
  } else {
    std::vector<Rect> kept = PlacesOfWork();
    if (shownBanner_ && shownBanner_->Active()) kept.push_back(PlaceOf(0, Box::Of(shownBanner_)->Size()));
    place.y = Clearest(below_ > 0 ? std::max(kEdge, kTitles + kToastEnd - size.y) : kCounters, size, kept);
  }
  // The parent is moved, because the tween moves the toast itself; kToastEnd makes up for where
  // the rise ends.
  Box::Of(tipCanvasGroup->object->Parent())->SetPosition({place.x, -place.y - kToastEnd});
}

void TipManager::SlideIn(Group& banner, std::function<void()> onTap, float holdSeconds) {
  HideBanner();
  Object* object = banner.object;
  shownBanner_ = object;
  // Active before PlaceToast, which keeps the toast off a banner only if that is active.
  object->SetActive(true);
  PlaceToast();
  PlaceButton();
  bannerButton->onClick.Set(onTap ? std::move(onTap) : [] {});
  bannerButton->SetAbout(++banners_);
  bannerButton->object->SetActive(true);
  object->SetLocalScale(1);
  object->SetLocalPosition({0, HeightOf(*object, false), 0});
  const float in = HeightOf(*object, true);
  banner_ =
      Tween::Chain(object,
                   {SlideTo(*object, in, kWide, 0.17f, Ease::InOutCubic),
                    SlideTo(*object, in + 10, 1, 0.13f, Ease::InOutQuad)},
                   {.unscaled = true, .onComplete = [this, holdSeconds] { SlideOutAfter(holdSeconds); }});
  bob_ = Tween::Move(iconPanel.Get(), {0, 10, 0}, 1.5f,
                     {.ease = Ease::InOutQuad, .loops = Tween::kForever, .alternate = true});
}

// Takes over from whatever the banner is doing, so a call during the stay starts it again, and 0
// sends it away without one. shownBanner_ must be set: its size gives the heights.
void TipManager::SlideOutAfter(float seconds) {
  Object* object = shownBanner_;
  const float in = HeightOf(*object, true);
  PlaceButton();  // more names may have made it wider
  banner_.Kill();
  banner_ = Tween::Chain(object,
                         {SlideTo(*object, in, 1, 0.07f, Ease::InOutSine), Tween::Pause(seconds),
                          SlideTo(*object, in, kWide, 0.07f, Ease::OutQuad),
                          SlideTo(*object, HeightOf(*object, false), 1, 0.17f, Ease::OutCubic)},
                         {.unscaled = true, .onComplete = [this] { LetGo(); }});
}

// The button outlives the banner by 0.8 seconds, so a tap that was meant for it still reaches its
// handler. This tween is banner_ too: the next SlideIn kills it through HideBanner, and it can't
// switch off the new banner's button.
void TipManager::LetGo() {
  constexpr float kMeant = 0.8f;  // seconds
  HideBanner();
  bannerButton->object->SetActive(true);
  banner_ =
      Tween::Chain(bannerButton->object, {Tween::Pause(kMeant)},
                   {.unscaled = true, .onComplete = [this] { bannerButton->object->SetActive(false); }});
}

}  // namespace game
