/*
 * Shows one step of a tutorial: the words, a hand that points at a target, and a second hand that
 * acts a movement out. Use copies the template and sets the words; Point picks the target, and
 * LateUpdate keeps the hand on it frame by frame. The demonstration runs beside that:
 * PlayGuideAnimation starts it, HideGuideAnimation stops it as the player acts and begins to count
 * idle time in noClickTime_, and Update plays it again when that has run out. StopCurStepGuide
 * hides both hands and gives back what was highlighted, and OnDestroy calls it too.
 */
#include "game/tasks/tutorial/GuideStepPlayer.h"

#include "engine/animation/Path.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Group.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/edit/BuildManager.h"
#include "game/production/ProductModule.h"
#include "game/production/fields/PlantBaseDialog.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/FlyAnimation.h"
#include "game/tasks/tutorial/GuideHighlights.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/Dialog.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/Words.h"

namespace game {
namespace {

std::vector<Vec2> WayOf(GuideAnimation kind) {
  switch (kind) {
    case GuideAnimation::Collect:
      return FlyAnimation::GetCollectPath(true);
    case GuideAnimation::Sow:
      return FlyAnimation::GetCollectPath(false);
    case GuideAnimation::Product:
      return FlyAnimation::GetCowPath();
    case GuideAnimation::ProductSlide:
      return FlyAnimation::GetCowSlidePath();
    case GuideAnimation::Culture:
      return FlyAnimation::GetCulturePath();
    case GuideAnimation::CultureSlide:
      return FlyAnimation::GetCultureSlidePath();
    case GuideAnimation::Mushroom1:
      return FlyAnimation::GetMushroom1Path();
    case GuideAnimation::Mushroom2:
      return FlyAnimation::GetMushroom2Path();
    case GuideAnimation::Mushroom3:
      return FlyAnimation::GetMushroom3Path();
    case GuideAnimation::None:
      break;
  }
  return {};
}

// The player is busy with what the demonstration is about.
bool IsAtWork() {
  return PlantBaseDialog::IfButDown() || BuildManager::IsFirstBuild() ||
         GameManager::productModule().isProducting;
}

}  // namespace

// --- The template ---

const GuideTemplate* GuideStepPlayer::FindTemplate(std::string_view name) {
  const GuideTemplate* found = Run::Get<GuideTemplates>().Find(name);
  if (!found) LogError("there is no template of a tutorial called '{}'", name);
  return found;
}

void GuideStepPlayer::Use(const GuideTemplate& shown) {
  // A copy, so that a change to this step's targets leaves the shared template whole.
  template_ = shown;
  object->name = shown.name;
  pointer->object->SetActive(false);
  hand->object->SetActive(false);
  chat->object->SetActive(!shown.dialogNext.empty());
  SayOwnWords();
}

bool GuideStepPlayer::ShowNextDialog() {
  if (!HasNextDialog()) return false;
  // Only behind HasNextDialog: SayOwnWords looks for an empty list, not for an index past its end.
  ++curDialogIndex_;
  SayOwnWords();
  return true;
}

void GuideStepPlayer::SayOwnWords() {
  if (!template_.dialogNext.empty()) Say(template_.dialogNext[size_t(curDialogIndex_)]);
}

void GuideStepPlayer::Say(const std::string& words) {
  chat->Init(LanguageHelper::Text(words), template_.pos, template_.manualPos);
}

// Collects the places on screen of what the step is about, and lets the chat move her words off
// them. With the island in front the other fields count too, not just the step's own.
void GuideStepPlayer::StandClear() const {
  std::vector<Object*> targets = GetFocusObject({template_.guideFlyTarget});
  targets.push_back(GetActiveObject());
  std::vector<Rect> about;
  const UI::Dialog* dialog = nullptr;
  for (const Object* target : targets)
    if (const Box* place = Box::Of(target)) {
      about.push_back(place->OnScreen());
      // Of the targets with a box the last one decides, even with no window around it; the one
      // pointed at comes after the carried one.
      dialog = target->GetInParent<UI::Dialog>();
    }
  for (const Object* thing : GetFocusObject(template_.sceneFindTarget)) {
    about.push_back(Run::Get<BubbleRoom>().PlaceOfHand(*thing));
    if (const std::optional<Rect> place = PlaceOfThing(thing)) about.push_back(*place);
  }
  if (GameManager::UIModule().IsIslandInFront())
    for (const Soil* plot : Soil::GetSoils())
      if (const std::optional<Rect> place = PlaceOfThing(plot->object)) about.push_back(*place);
  constexpr float kButton = 74;
  chat->StandClear(about, dialog, template_.guideTypes.empty() ? 0 : kButton);
}

// Names that aren't shown are left out, so places in the result don't match places in the list: of
// three names with the second done, two objects come back at most.
std::vector<Object*> GuideStepPlayer::GetFocusObject(const std::vector<std::string>& names) {
  std::vector<Object*> found;
  for (const std::string& name : names) {
    if (name.empty()) continue;  // that slot is done
    if (Object* target = FindShown(name))
      found.push_back(target);
    else
      LogInfo("未找到:   {}", name);
  }
  return found;
}

Object* GuideStepPlayer::GetActiveObject() const {
  // The first that is shown, with done slots passed over: of "", "b", "c" it is b, or c while b
  // isn't shown.
  for (const std::string& name : template_.uiFindTarget)
    if (Object* target = name.empty() ? nullptr : FindShown(name)) return target;
  return nullptr;
}

bool GuideStepPlayer::CanBePressed(const Object& target) {
  const auto* button = target.Get<Button>();
  return !button || (button->interactable && !button->grey);
}

Task<> GuideStepPlayer::Appear(std::stop_token stop) {
  // The camera may be on its way to what she speaks of.
  const auto isStill = [comesToThing = !template_.sceneFindTarget.empty()] {
    return WindowMotion::IsAllStill() && !(comesToThing && Run::Get<CameraPerspective>().GetCameraMove());
  };
  if (!isStill()) {
    object->SetActive(false);
    co_await WaitUntil(isStill, stop);
    object->SetActive(true);
  }
  co_await NextFrame(stop);
}

Task<> GuideStepPlayer::WaitForWindow(std::stop_token stop) const {
  // AnimTime is in milliseconds: 300 gives 0.24 seconds. The dot keeps the fraction, which whole
  // numbers would cut to 0.
  if (template_.triggerDelay) co_await Delay((UIModule::AnimTime - 60) / 1000., stop);
}

// --- What stands out ---

void GuideStepPlayer::OnEnable() { GameManager::SoftGuideModule().DestroyCurrentSoftGuide(); }

void GuideStepPlayer::Highlight(Object& target) {
  highlighted_.emplace_back(&target);
  GuideHighlights::FocusUIGuideObj(target);
}

void GuideStepPlayer::Point() {
  pointedAt_ = GetActiveObject();
  pointer->object->SetActive(pointedAt_ && Box::Of(pointedAt_));
  if (!pointer->object->ActiveSelf()) return;
  const Canvas* around = pointedAt_->GetInParent<Canvas>();
  // At least the guide's own order, and that of the target's canvas if it is higher, so that a
  // window doesn't cover the hand.
  GuideInfo::AddCanvas(*pointer->object, std::max(UILayerConst::GuideLayer, around ? around->order : 0),
                       UILayerConst::GuideHand);
  // The hand lies over the target, and would catch the tap that is meant for it.
  pointer->object->Get<Canvas>()->takesInput = false;
  pointer->PlayTapAnim();
  // Forgets the last aim, so that the LateUpdate below places the hand at once, not where the
  // former target was.
  aimedAt_.reset();
  LateUpdate();
}

void GuideStepPlayer::StopCurStepGuide() {
  pointedAt_ = nullptr;
  demonstration_.Stop();
  flight_.Kill();
  for (GuideHand* shown : {pointer.Get(), hand.Get()})
    if (shown) shown->object->SetActive(false);
  if (bubble3D_) bubble3D_->Close();
  // Emptied as it is read, so a second call doesn't resume anything twice.
  for (const Ref<Object>& target : std::exchange(highlighted_, {}))
    if (target) GuideHighlights::ResumeFocusUIGuideObj(*target);
}

// The target may scroll, be part of a window that slides in, or be a button that can't be pressed yet.
void GuideStepPlayer::LateUpdate() {
  if (phase_ == Phase::Shown && chat->IsComing()) StandClear();  // something else may come with her words
  if (!pointer->object->ActiveSelf()) return;
  const Box* target = Box::Of(pointedAt_);
  const bool isShown = target && pointedAt_->Active() && CanBePressed(*pointedAt_);
  // By alpha and not by SetActive: an inactive hand would return above, and never come back when
  // the target can be pressed again.
  pointer->object->GetOrAdd<Group>()->alpha = isShown ? 1.f : 0.f;
  if (!isShown) return;
  Box& box = *Box::Of(pointer->object);
  const Rect place = target->OnScreen();
  const auto pointAt = [&](Vec2 part) {
    box.MoveTo(place.Center() + part * place.Size());
    box.SetPosition(box.Position() + template_.arrowOffset);
  };
  constexpr float kLook = 0.5f;  // seconds until it looks again at what it hides
  sinceLook_ += Run::Get<Clock>().FrameTime();
  if (aimedAt_ && sinceLook_ > kLook) {
    sinceLook_ = 0;
    // More than a quarter of the height: for a target 80 high, 20 is still in place and 21 is not.
    // The hand follows each frame anyway; this only has it choose its side anew.
    const bool hasMoved = glm::distance(place.Center(), *aimedAt_) > place.height / 4;
    if (hasMoved || pointer->HidesMoreWords(*pointedAt_)) aimedAt_.reset();
  }
  if (!aimedAt_) {
    aimedAt_ = place.Center();
    pointAt(Vec2(0));
    aim_ = pointer->ComeFrom(template_.handRotation, *pointedAt_);
  }
  pointAt(aim_);
}

// --- The demonstration ---

void GuideStepPlayer::PlayGuideAnimation() {
  demonstration_.Stop();
  Forget(Demonstrate(demonstration_.Token()));
}

Task<> GuideStepPlayer::Demonstrate(std::stop_token stop) {
  co_await WaitForWindow(stop);
  if (IsOver() || template_.guideFlyTarget.empty() || template_.guideFlyAnimType == GuideAnimation::None)
    co_return;
  Object* carried = FindShown(template_.guideFlyTarget);
  if (!carried) co_return;
  hand->SetIcon(*carried);
  Fly(WayOf(template_.guideFlyAnimType));
}

void GuideStepPlayer::Fly(std::vector<Vec2> way) {
  if (way.size() < LeastPoints()) return LogWarning("动画路径未找到----------------");
  constexpr float kPixels = 100;  // of the interface, for each unit of speed
  Box::Of(hand->picture)->SetPosition(template_.animatedOffset);
  // flyTime works as a speed: 3 gives 300, and 225 once the player has touched something.
  flight_ = hand->Drag(std::move(way), template_.flyTime * kPixels * (hasTouched_ ? 0.75f : 1),
                       {.loops = Tween::kForever});
  GuideInfo::AddCanvas(*hand->object, UILayerConst::GuideLayer, UILayerConst::GuideHand);
  hand->object->Get<Canvas>()->takesInput = false;
}

void GuideStepPlayer::HideGuideAnimation() {
  hasTouched_ = true;
  if (template_.guideFlyTarget.empty()) return;
  // Starts the idle count; while the player is at work Update comes here each frame and keeps it
  // at 0.
  noClickTime_ = 0;
  demonstration_.Stop();
  flight_.Kill();
  if (!hand->object->ActiveSelf()) return;
  hand->PlayStopAnim();
  hand->object->SetActive(false);
}

void GuideStepPlayer::Update() {
  if (IsAtWork()) return HideGuideAnimation();
  if (EndsAnimation()) HideGuideAnimation();
  if (!noClickTime_) return;
  *noClickTime_ += Run::Get<Clock>().FrameTime();
  // With a guideNoClickMaxTime of 8 this is 8 seconds, and 2 once hasTouched_ is set.
  if (*noClickTime_ <= template_.guideNoClickMaxTime * (hasTouched_ ? 0.25f : 1)) return;
  // Ends the count, so that the demonstration isn't started anew each frame; HideGuideAnimation
  // begins another.
  noClickTime_.reset();
  PlayGuideAnimation();
}

void GuideStepPlayer::OnDestroy() {
  StopCurStepGuide();
  phase_ = Phase::Over;
  View::OnDestroy();
}

}  // namespace game
