/*
 * Shows what a figure on the island has to say, as words or folded into a small cloud, and leads
 * the player to her. A hint starts closed in step1, opens its words at a tap in step2, and is used
 * up in step3, after which its marker is destroyed. Words of a tutorial or of the fairy's
 * invitation open in Begin instead and react to taps on themselves. Once open, Update decides in
 * each frame whether words or cloud are shown, and where tail and arrow point. Spared gives the
 * places on the screen that the bubble should leave free.
 */
#include "game/tasks/tutorial/BubbleGuideTip.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/physics/Collider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/orders/OrderBoard.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/SoftGuideInfo.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/tasks/tutorial/SpeechBox.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/Words.h"

namespace game {

VIEW(BubbleGuideTip, BubblePrefabBase)

namespace {

// Where she stands by the fields, she speaks of them, and the player works there meanwhile.
void AddFieldsBeside(Vec3 fairy, std::vector<Rect>& places) {
  constexpr float kBeside = 12;  // units
  for (const Soil* plot : Soil::GetSoils())
    if (glm::distance(plot->object->Position(), fairy) < kBeside)
      if (const std::optional<Rect> place = PlaceOfThing(plot->object)) places.push_back(*place);
}

}  // namespace

void BubbleGuideTip::SetBubbleInfo(Object& marker, const SoftGuideData& hint, std::function<void()> onClick) {
  // Only a tutorial's words lie over windows.
  const BubblePlace place = hint.confType == SoftGuideType::NewGuide ? BubblePlace::Guide : BubblePlace::Home;
  auto* bubble = GameManager::BubbleModule().Create<BubbleGuideTip>(marker, place);
  // Create may give no bubble. The hint and its callback are then dropped, and onClick never runs.
  if (!bubble) return;
  bubble->hint_ = hint;
  bubble->onClick_ = std::move(onClick);
}

void BubbleGuideTip::DestroyGuideBubble(Object& marker) {
  GameManager::BubbleModule().Remove<BubbleGuideTip>(marker);
}

BubbleGuideTip* BubbleGuideTip::On(const Object& marker) {
  return GameManager::BubbleModule().Get<BubbleGuideTip>(marker);
}

// Both markers need a bubble with the same text key, and have to stand at exactly the same
// position.
bool BubbleGuideTip::SaySame(const Object& marker, const Object& other) {
  const BubbleGuideTip *one = On(marker), *another = On(other);
  return one && another && one->hint_.key == another->hint_.key && marker.Position() == other.Position();
}

bool BubbleGuideTip::IsHint() const {
  return hint_.confType != SoftGuideType::NewGuide && hint_.confType != SoftGuideType::Angel;
}

void BubbleGuideTip::Begin() {
  childRects = {cloudsObj, textBubbleObj, goArrow};
  goArrow->SetActive(false);
  cigaretteObj->SetActive(false);
  // Just a hint's text has gaps for the name of its item and the coins for it. Other words are
  // taken as they are, and have no icon either.
  guideTipTxt->Set(IsHint() ? LanguageHelper::Format(hint_.key, ItemInfo::GetNameByUnitId(hint_.itemId),
                                                     OrderBoard::CoinsFor(hint_.itemId))
                            : LanguageHelper::Text(hint_.key));
  taskIcon->object->SetActive(IsHint());
  if (IsHint()) taskIcon->sprite = ItemArt::GetItemSprite(hint_.itemId);
  textBubbleObj->SetActive(false);
  // A hint stays closed until OnClickTarget opens it.
  if (!IsHint()) Open();
}

void BubbleGuideTip::OnClickTarget(bool onIt) {
  if (!IsHint()) return;
  // This comes before the check below, as an open planting or harvest frame might otherwise keep
  // the island from being in front.
  if (onIt) GameManager::UIModule().ClosePlantAndCollectFrame();  // as any tap on the island does
  if (!GameManager::UIModule().IsIslandInFront() || Run::Get<TheCamera>().GetCameraStatic()) return;
  // The first tap opens the words and the second, in step2, uses the hint. A tap elsewhere that
  // lands on the interface puts it away. In step3 nothing happens any more, so a hint can't be
  // used twice.
  if (state_ == State::step1 && onIt && !BuildManager::IsInEditMode()) return OpenHint();
  if (state_ != State::step2) return;
  if (onIt) return UseHint();
  if (Run::Get<PlayerControlsMouse>().IsMouseOverUI()) PutHintAway();
}

void BubbleGuideTip::OnTap() {
  if (!IsHint()) OnClickWords();
}

void BubbleGuideTip::OpenHint() {
  OnClickBubbleFirebaseEvent();
  state_ = State::step2;
  Open();
  Run::Get<OpenThings>().Add(*textBubbleObj, {.onBack = [this] { PutHintAway(); }});
  // Kept apart from the other subscriptions, so that PutHintAway and UseHint can end it while the
  // bubble itself lives on.
  islandTaps_ += Run::Get<PlayerControlsMouse>().onClickSelectable.Subscribe(
      [this](Vec3, const SelectableBase* thing) { OnTapOnIsland(thing); });
}

void BubbleGuideTip::OnTapOnIsland(const SelectableBase* thing) {
  if (!thing) return UseHint();
  // A tap on the marker itself is left to OnClickTarget, which would otherwise find the hint
  // already put away.
  if (thing->object != Target()) PutHintAway();
}

void BubbleGuideTip::PutHintAway() {
  islandTaps_.End();
  state_ = State::step1;
  SetFolded(true);
  SetOpened(false);
}

void BubbleGuideTip::OnClickWords() {
  if (hint_.confType == SoftGuideType::Angel) {
    // The callback is moved out before it runs, so a second tap finds none and it is called at
    // most once.
    if (const auto onClick = std::exchange(onClick_, nullptr)) onClick();
  } else if (LeadsToHer()) {
    onLead.Raise();
  }
}

// The time left to read is shared through the pointer, so a bubble that is given the same ToRead
// goes on where another stopped. `thing` isn't owned, and has to stay valid while Spared uses it.
void BubbleGuideTip::BelongTo(Object* thing, std::shared_ptr<ToRead> toRead) {
  thing_ = thing;
  toRead_ = std::move(toRead);
}

void BubbleGuideTip::Open() {
  Publish(BubblePlantingEvent());
  GameManager::SoftGuideModule().AddAppearTime();
  // The fairy's invitation has time, so it doesn't follow the player to the screen's edge.
  SetOpened(hint_.confType != SoftGuideType::Angel);
  // Size and scale are read before SetFolded, which resizes the box and sets the scale to 0.
  cloudSize_ = Box::Of(object)->Size();
  wordsScale_ = textBubbleObj->LocalScale().x;
  SetFolded(HasToFold());
  subscriptions_ += LanguageManager::OnLanguageChanged().Subscribe(
      [this](const std::string&) { SetFolded(cloudsObj->ActiveSelf()); });
}

void BubbleGuideTip::SetFolded(bool folded) {
  cloudsObj->SetActive(folded);
  textBubbleObj->SetActive(!folded);
  SpeechBox::Fit(*textBubbleObj, *guideTipTxt, 80);
  // All of what is shown stays on the screen.
  Box::Of(object)->SetSize(folded ? cloudSize_ : Box::Of(textBubbleObj)->Size() * wordsScale_);
  Follow();  // at once, so that other bubbles make room in the same frame
  Object* shown = folded ? cloudsObj : textBubbleObj;
  // An earlier tween would go on changing the scale that is set to 0 here.
  Tween::KillAll(shown);
  shown->SetLocalScale(0);
  // A window that is still on its way out would fade over the words.
  const float delay = WindowMotion::IsAnyLeaving() ? UIModule::AnimTime / 1000.f : 0;
  Tween::Scale(shown, folded ? 1 : wordsScale_, 0.5f, {.ease = Ease::OutBack, .delay = delay});
}

// Words that are read once fold when their time is up. A hint folds when its marker is out of the
// window both at the feet and 3 units higher, so one visible end keeps the words open.
bool BubbleGuideTip::HasToFold() const {
  if (!IsHint()) return IsReadOnce() && toRead_->left <= 0;
  constexpr float kHeight = 3;  // of the fairy: she is seen as long as her head is
  const Camera* camera = Run::Get<Stage>().MainCamera();
  if (!camera || !Target()) return false;
  const Vec2 window = Run::Get<Canvases>().Window();
  const auto isOut = [&](float height) {
    const Vec3 seen = camera->ToWindow(Target()->Position() + Vec3(0, height, 0));
    // A depth of 0 or less lies behind the camera, where the window position means nothing.
    return seen.z <= 0 || !Rect{0, 0, window.x, window.y}.Contains(Vec2(seen));
  };
  return isOut(0) && isOut(kHeight);
}

bool BubbleGuideTip::IsInView() const {
  return Target() && Run::Get<BubbleRoom>().Shows(Target()->Position());
}

// Words that explain lead to her just while she is out of view; those with another role always do.
// Hints never do.
bool BubbleGuideTip::LeadsToHer() const { return !IsHint() && (role_ != Role::Explain || !IsInView()); }

Vec2 BubbleGuideTip::WindowPoint() const {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  return camera && Target() ? Vec2(camera->ToWindow(Target()->Position())) : Vec2(0);
}

std::vector<Rect> BubbleGuideTip::Spared() const {
  std::vector<Rect> spared;
  // While something is explained, it and the place of the hand that points at it must stay
  // uncovered.
  if (thing_ && role_ == Role::Explain) {
    spared.push_back(Run::Get<BubbleRoom>().PlaceOfHand(*thing_));
    if (const std::optional<Rect> place = PlaceOfThing(thing_)) spared.push_back(*place);
  }
  if (const std::optional<Rect> fairy = Fairy()) spared.push_back(*fairy);
  if (!IsHint()) spared.push_back(BubbleRoom::PlaceOfGains());
  if (!IsHint() && role_ == Role::Explain) AddFieldsBeside(Target()->Position(), spared);
  if (IsOpen() && (cloudsObj->ActiveSelf() || (role_ != Role::Explain && !IsInView()))) {
    // Right beside a button the cloud would seem to be a part of that, and words that call to speak of it.
    constexpr float kAloof = 70;  // on a screen that is 1080 high
    // Scaled with the window: 70 at a height of 1080 becomes 140 at 2160.
    const float air = kAloof * Run::Get<Canvases>().Window().y / 1080;
    for (const Rect& button : Run::Get<BubbleRoom>().Taken()) spared.push_back(WithAir(button, air));
  }
  return spared;
}

std::optional<Rect> BubbleGuideTip::Fairy() const {
  constexpr float kAir = 32;  // for the words' tail, and as she bobs, on a screen that is 1080 high
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto* body = camera && Target() ? Target()->Get<Collider>() : nullptr;
  if (!body || !IsInView()) return {};
  const Bounds bounds = body->GetBounds();
  // The width is laid along the camera's right, so the two ends span her as seen on the screen,
  // however the camera is turned.
  const Vec3 middle = bounds.Center(), half = Run::Get<TheCamera>().GetFacingRight() * bounds.Size().x / 2.f;
  const auto seen = [&](Vec3 point) { return Vec2(camera->ToWindow(point)); };
  const float air = kAir * Run::Get<Canvases>().Window().y / 1080;
  const float left = seen(middle - half).x - air, right = seen(middle + half).x + air;
  const float low = seen({middle.x, bounds.min.y, middle.z}).y - air,
              high = seen({middle.x, bounds.max.y, middle.z}).y + air;
  // With an air of 32, sides at 100 and 160 become 68 and 192, which is a width of 124. Without a
  // camera, a collider or a view of her there is no rectangle, and Update falls back on
  // WindowPoint.
  return Rect{left, low, right - left, high - low};
}

// The tail of words and cloud shows where the fairy is.
void BubbleGuideTip::Update() {
  // Reading time runs down just while the words can really be read: seen, unfolded and with no
  // window over the island.
  const bool isRead = IsSeen() && textBubbleObj->ActiveSelf() && GameManager::UIModule().IsIslandInFront();
  if (IsReadOnce() && isRead) toRead_->left -= Run::Get<Clock>().FrameTime();
  // Called on a change alone, since SetFolded starts the growing from 0 again. It comes before the
  // tails are set, because it also moves and resizes the bubble.
  if (IsOpen() && cloudsObj->ActiveSelf() != HasToFold()) SetFolded(HasToFold());
  Image& words = *textBubbleObj->Get<Image>();
  const std::optional<Rect> body = Fairy();
  const Vec2 fairy = body ? body->Center() : WindowPoint();
  cloudsObj->Get<Image>()->pointsAt = Vec2(cloudsObj->ToLocal({fairy, 0}));
  words.pointsAt = role_ != Role::Explain || IsInView()
                       ? std::optional(Vec2(textBubbleObj->ToLocal({fairy, 0})))
                       : std::nullopt;
  ShowWay();
}

// The arrow points to the side that the tail is at: aslant it would look like a tick.
void BubbleGuideTip::ShowWay() {
  goArrow->SetActive(IsOpen() && hint_.confType != SoftGuideType::Angel && LeadsToHer());
  const Rect words = Box::Of(object)->Local();
  const Vec2 way = Vec2(object->ToLocal({WindowPoint(), 0})) - words.Center();
  // How far she lies beyond the box on each axis; the larger one gives the side. For words of 400
  // by 100 and a way of (300, 120) that is 100 and 70, so the arrow points right at 0 degrees. A
  // way of (210, -90) gives 10 and 40, and so down at -90.
  const Vec2 beyond = glm::abs(way) - words.Size() / 2.f;
  const float degrees = beyond.x > beyond.y ? (way.x > 0 ? 0.f : 180.f) : (way.y > 0 ? 90.f : -90.f);
  goArrow->SetLocalRotation(glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)));
}

void BubbleGuideTip::UseHint() {
  islandTaps_.End();
  state_ = State::step3;
  cloudsObj->SetActive(false);
  Publish(BubblePlantingEvent());
  textBubbleObj->SetActive(false);
  cigaretteObj->SetActive(true);
  Run::Get<SoftGuideInfo>().GuideJumpTask(hint_.itemId, hint_.confType);
  // Bound to the bubble's life, because GoSoon still uses its members after the wait.
  Forget(GoSoon(Life()));
}

// The puff of smoke is seen before the fairy is gone.
Task<> BubbleGuideTip::GoSoon(std::stop_token stop) {
  co_await Delay(1, stop);
  // The marker may have gone during that second, so it is asked for anew.
  if (Target()) Target()->Destroy();
  Close();
}

}  // namespace game
