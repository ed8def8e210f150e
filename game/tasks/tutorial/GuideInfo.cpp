/*
 * Runs one step of a guide on the screen. Open makes the view from its template, Begin waits for
 * it to appear and then blinks, lifts and points at what the step is about, and PlayNext turns its
 * pages until it hands over to the next step or ends the guide. Taps on buttons, on the island and
 * between buttons, as well as the back key, lead to PlayNext, to a skip or to giving up. Meanwhile
 * Update lets the step wait, hidden, whenever its subject is out of reach. The phase makes sure
 * that a step is finished just once, and StopCurStepGuide puts back whatever was lifted or
 * blinking.
 */
#include "game/tasks/tutorial/GuideInfo.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Group.h"
#include "engine/ui/ViewBuilder.h"
#include "game/rules/GridUtil.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/CloseButton.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GuideInfo, View)

namespace {

// What an object's canvas was before the tutorial lifted it.
class Lifted : public Component {
 public:
  std::optional<int> orderBefore;  // nothing: it had none
};

// Hears the taps on what is lifted that meet none of its buttons.
class TapsBetweenButtons : public Component, public PressTarget {
 public:
  std::function<void()> onTap;
  void OnPointerClick(const PointerEvent& event) override {
    if (!event.dragging) onTap();
  }
};

}  // namespace

// --- Lifting ---

void GuideInfo::AddCanvas(Object& object, int order, std::string_view layer) {
  Canvas* canvas = object.Get<Canvas>();
  // Remembered at the first lift only: a canvas of order 5 that is lifted to 100 and then to 120
  // still goes back to 5.
  if (!object.Get<Lifted>())
    object.Add<Lifted>()->orderBefore = canvas ? std::optional(canvas->order) : std::nullopt;
  if (!canvas) canvas = object.Add<Canvas>();
  canvas->order = order;
}

void GuideInfo::ResumeCanvas(Object& object) {
  auto* lifted = object.Get<Lifted>();
  Canvas* canvas = object.Get<Canvas>();
  if (!lifted) return;
  // A canvas that was added for the lift goes again; one that was there before gets its order back
  // and takes input.
  if (canvas && !lifted->orderBefore) object.Remove(canvas);
  if (canvas && lifted->orderBefore) {
    canvas->order = *lifted->orderBefore;
    canvas->takesInput = true;
  }
  object.Remove(lifted);
}

void GuideInfo::UpgradeClick(Object& object) {
  if (Canvas* canvas = object.Get<Canvas>()) canvas->takesInput = true;
}
void GuideInfo::ResumeClick(Object& object) {
  if (Canvas* canvas = object.Get<Canvas>()) canvas->takesInput = false;
}

void GuideInfo::UpgradeLevel(Object& object, int order) {
  if (!Box::Of(&object)) return;
  const bool isSlot = object.name.find("productSlot") != object.name.npos;
  // Noted before the early return below, so that RecoveryLevel also removes the tap listener from
  // an object whose canvas was left alone.
  lifted_.emplace_back(&object);
  // An object that handles presses itself keeps doing so; that also prevents a second listener
  // when the object is lifted twice.
  if (template_.isCanClickNext && !object.Get<PressTarget>())
    object.Add<TapsBetweenButtons>()->onTap = [this] { OnClickNext(); };
  const Canvas* around = object.GetInParent<Canvas>();
  if (around && around->order > order) return;  // it lies in a bubble that is above the veil anyway
  AddCanvas(object, isSlot ? UILayerConst::GuideLayerLow : order, UILayerConst::Guide);
  template_.isCanClickFocus ? UpgradeClick(object) : ResumeClick(object);
}

void GuideInfo::RecoveryLevel(Object& object) const {
  if (auto* taps = object.Get<TapsBetweenButtons>()) object.Remove(taps);
  ResumeCanvas(object);
}

// --- A step begins ---

GuideInfo* GuideInfo::Open(std::string_view name, Object& parent) {
  auto* made = GuideStepPlayer::Open<GuideInfo>(name, parent);
  if (!made) return nullptr;
  const GuideTemplate& shown = made->template_;
  made->veil->SetActive(shown.isVeiled);
  // Where nothing is dark the player may do something else, but can still get rid of it.
  made->skipBtn->object->SetActive(!shown.isVeiled && !made->SpeaksOfWindow());
  made->arrow->object->SetActive(false);
  made->chat->goOnText->object->SetActive(made->IsOnlyRead());
  if (!shown.view.empty()) Run::Get<Views>().Open(shown.view, made->object);
  // SetWaiting compares this with the running guide, so that a step left over from another lesson
  // can't claim its place.
  made->lesson_ = GameManager::GuideModule().GetCurrentGuideId();
  made->TakePlace();
  return made;
}

void GuideInfo::Start() {
  skipBtn->onClick.Add([this] { OnClickSkip(); });
  clickNextBtn->onClick.Add([this] { OnClickNext(); });
  subscriptions_ += Run::Get<ButtonPresses>().onUp.Subscribe([this](const Button& button) { OnTap(button); });
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClickNotDrag.Subscribe([this](Vec3) { OnIslandTap(); });
  Listen<GuideEventUpdateArrow>([this](const GuideEventUpdateArrow& done) {
    ShowNextDialog();
    UpdateArrow(true, done.slotId);
  });
  // A window that opens asks at once whether somebody is taught.
  subscriptions_ += GameManager::UIModule().ShowDialogAction.Subscribe(
      [this] { SetWaiting(isWaiting_ || SpeaksOfIsland()); });
  // Not entered in lifted_, so these two stay raised when StopCurStepGuide lowers the targets.
  for (Object* above : {skipBtn->object, chat->object})
    AddCanvas(*above, UILayerConst::GuideLayer, UILayerConst::GuideHand);
}

void GuideInfo::TakePlace() {
  if (SpeaksOfWindow()) return;  // the back key closes that
  Run::Get<OpenThings>().Add(*object, {.onBack = [this] { GoBack(); }});
}

void GuideInfo::Update() {
  GuideStepPlayer::Update();
  // A step about a window waits while its target isn't there, one about the island while
  // MayBeHeard says no. Any other step doesn't wait.
  SetWaiting(SpeaksOfWindow() ? !GetActiveObject() : SpeaksOfIsland() && !MayBeHeard());
  // The window may be the one that it leads to.
  if (isWaiting_) GameManager::GuideModule().AutoUpdateWithoutDialog();
}

bool GuideInfo::MayBeHeard() {
  const Object* thing = GetFocus3dObject();
  // Once its subject has been in view, the player may move the camera away without silencing the
  // step; a window in front of the island still does.
  hasMet_ = hasMet_ || (thing && Run::Get<BubbleRoom>().Shows(thing->Position()));
  return hasMet_ && GameManager::UIModule().IsIslandInFront();
}

void GuideInfo::SetWaiting(bool waits) {
  // Bound by reference, as the waiting step changes the shared number: lesson 7 sets it to -1
  // while it waits and back to 7 afterwards, so others see no guide running in between.
  int& running = Run::Get<Situation>().guideId;
  // A step that is over is still there until the end of the frame.
  if (waits == isWaiting_ || (waits && (IsOver() || running != lesson_))) return;
  isWaiting_ = waits;
  running = waits ? -1 : lesson_;
  waits ? Run::Get<OpenThings>().Remove(*object) : TakePlace();
  // Faded out rather than switched off, because GoBack and IsInSight read whether these parts are
  // active.
  for (Object* part : {skipBtn->object, chat->object}) {
    Group& shown = *part->GetOrAdd<Group>();
    shown.alpha = waits ? 0 : 1;
    shown.takesTouches = !waits;
  }
}

void GuideInfo::StartGuide() { Forget(Begin(Life())); }

Task<> GuideInfo::Begin(std::stop_token stop) {
  GameManager::GuideModule().CloseMask();
  // Held until PlayNext or OnClickSkip ends it, so each way of finishing the step has to release
  // the camera.
  if (!LeavesFree()) camera_ += Run::Get<TheCamera>().SetCameraStatic();
  FocusCamera();
  co_await Appear(stop);
  // The step may have been skipped or finished while it was appearing; nothing may be lifted or
  // set blinking after that, as the clean-up has already run.
  if (IsOver()) co_return;
  phase_ = Phase::Shown;
  chat->ShowDialog();
  Play3DFocusAnim();
  PlayGuideAnimation();
  // First, as what is to be tapped may be a part of these, and has to lie above them.
  for (Object* target : GetFocusObject(template_.uiFindTargetNoAnim))
    UpgradeLevel(*target, UILayerConst::GuideLayerLowest);
  if (template_.isVeiled) LiftCross();
  Forget(PlayUIFocusAnim(stop));
  Publish(GuideEventStartEnd());
}

void GuideInfo::LiftCross() {
  const auto* window = GameManager::UIModule().GetTopDialog();
  for (Button* cross : CloseButton::Crosses()) {
    // Crosses of windows further back stay under the veil, and without an open window none is
    // lifted.
    if (!window || !cross->object->IsChildOf(window->object)) continue;
    cross_ = cross;
    UpgradeLevel(*cross->object, UILayerConst::GuideLayerLowest);
    // UpgradeLevel switches input off when the template doesn't let its focus be clicked, but the
    // cross has to work even then.
    UpgradeClick(*cross->object);
  }
}

// --- What it is about ---

bool GuideInfo::IsOnlyRead() const {
  // True when no tap on a target is expected: the step goes on by tapping anywhere, and what it
  // lifts, if anything, doesn't take input.
  return template_.isVeiled && template_.isCanClickNext && template_.uiFindTarget.empty() &&
         template_.sceneFindTarget.empty() &&
         (template_.uiFindTargetNoAnim.empty() || !template_.isCanClickFocus);
}

Object* GuideInfo::GetFocus3dObject() const {
  // The first name in the list that is on show wins; an object given at run time is the fallback,
  // and without that the result is null.
  for (const std::string& name : template_.sceneFindTarget)
    if (Object* found = FindShown(name)) return found;
  return addPlay3D_;
}

void GuideInfo::AddUIFocusAnim(std::string_view target) {
  if (std::ranges::count(template_.uiFindTarget, target) == 0) template_.uiFindTarget.emplace_back(target);
  // There is something to tap now, so the hint for steps that are only read no longer fits.
  chat->goOnText->object->SetActive(false);
}

void GuideInfo::AddPlay3DFocusAnim(Object& object) {
  addPlay3D_ = &object;
  FocusCamera();
  Play3DFocusAnim();
}

void GuideInfo::Play3DFocusAnim() {
  for (Object* thing : GetFocusObject(template_.sceneFindTarget)) {
    blinking_.emplace_back(thing);
    GuideModule::Focus3DGuideObj(*thing);
  }
  Object* first = GetFocus3dObject();
  if (!template_.is3DAnim || !first) return;
  // This can run twice in a step, from Begin and from AddPlay3DFocusAnim, and the earlier bubble
  // would otherwise stay beside the new one.
  if (bubble3D_) bubble3D_->Close();
  bubble3D_ = GameManager::BubbleModule().CreateGuideBubble(*first, template_.offset.y);
}

void GuideInfo::FocusCamera() {
  constexpr Vec3 kAside(1.5f, 0, 1.5f);
  // Stops an earlier move that is still waiting for the camera, so that it doesn't speak after the
  // new one has taken over.
  leading_.Stop();
  Object* target = addPlay3D_;
  if (!target && !template_.cameraFocusTarget.empty()) target = FindShown(template_.cameraFocusTarget);
  if (target) {
    // An object comes before the fixed cell, which also serves when the named target isn't on
    // show. A position of (0, 0) means that none is set, so that cell can't be chosen.
    Forget(MoveCamera(target->Position() + kAside, leading_.Token()));
  } else if (template_.cameraFocusPos != Vec2(0)) {
    const IVec3 cell(int(template_.cameraFocusPos.x), 0, int(template_.cameraFocusPos.y));
    Forget(MoveCamera(GridUtil::GetCellPositionFromGridCellIndex(cell) + kAside, leading_.Token()));
  }
}

bool GuideInfo::IsInSight(Vec3 place) const {
  constexpr float kRoom = 200;  // for a house, on a screen that is 1080 high
  if (!Run::Get<BubbleRoom>().Shows(place)) return false;
  if (!chat->object->Active()) return true;
  const Rect words = Box::Of(chat->dialogRect)->OnScreen();
  // In a window 720 high this is about 133 pixels. A place that near to the words counts as
  // covered, and MoveCamera then moves even though it is on the screen.
  const float room = kRoom * Run::Get<Canvases>().Window().y / 1080;
  return !WithAir(words, room).Contains(TransformUtility::WorldToScreenPoint(place));
}

Task<> GuideInfo::MoveCamera(Vec3 place, std::stop_token stop) {
  constexpr int kIsland = 22;
  const GuideModule& guide = GameManager::GuideModule();
  // Decided once, before the camera moves: asked again later, the answer would be different and
  // the wait below could be left out.
  const bool moves = !IsInSight(place);
  if (moves)
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(
        place, {.distance = guide.IsInGuide(kIsland) ? 40.f : 50.f});
  // This step ends here without waiting for the camera and without the words below.
  if (guide.IsInGuide(GuideTypeForProduct, 1)) co_return;

  if (moves) co_await WaitUntil([] { return !Run::Get<CameraPerspective>().GetCameraMove(); }, stop);
  if (template_.chatDialog.empty()) co_return;
  chat->object->SetActive(true);
  Say(template_.chatDialog);
}

Task<> GuideInfo::PlayUIFocusAnim(std::stop_token stop) {
  if (template_.uiFindTarget.empty()) co_return;
  co_await WaitForWindow(stop);
  // Waiting for the window can outlast the step, and targets lifted now would not be lowered
  // again.
  if (IsOver()) co_return;
  for (Object* target : GetFocusObject(template_.uiFindTarget))
    UpgradeLevel(*target,
                 target->name == "mailTag" ? UILayerConst::GuideLayerLow : UILayerConst::GuideLayerLowest);
  UpdateArrow(true, -1);
}

void GuideInfo::UpdateArrow(bool isHand, int slotId) {
  std::vector<std::string>& targets = template_.uiFindTarget;
  if (slotId >= 0 && slotId < int(targets.size())) {
    // The name is blanked, not erased, so that later slots keep their numbers: after slot 1 of {a,
    // b, c} is done, slot 2 is still c. A second event for the same slot finds an empty name and
    // does nothing.
    const std::string slot = std::exchange(targets[size_t(slotId)], "");
    if (Object* done = slot.empty() ? nullptr : FindShown(slot)) {
      GuideModule::ResumeFocusUIGuideObj(*done);
      RecoveryLevel(*done);
    }
  }
  for (Object* target : GetFocusObject(targets)) Highlight(*target);
  if (!template_.isArrow) return;
  if (isHand) return Point();
  Object* target = GetActiveObject();
  const Box* place = Box::Of(target);
  if (!place) return;
  arrow->object->SetActive(true);
  // This has to come before ArrowStartMove, which takes the arrow's present position as the middle
  // of its swing.
  Box::Of(arrow->object)->MoveTo(place->OnScreen().Center());
  ArrowStartMove();
}

void GuideInfo::ArrowStartMove() {
  constexpr float kWay = 40, kSeconds = 0.54f;
  // Indexed by the template's arrowDirection, which must therefore lie between 0 and 3.
  static constexpr std::array<Vec2, 4> kDirections{{{0, 1}, {0, -1}, {-1, 0}, {1, 0}}};
  Box* box = Box::Of(arrow->object);
  const Vec2 middle = box->Position() + template_.arrowOffset,
             way = kDirections[size_t(template_.arrowDirection)] * kWay;
  Tween::KillAll(box);
  // With its middle at (100, 200) and direction 0 the arrow swings between (100, 240) and (100,
  // 160).
  box->SetPosition(middle + way);
  Tween::To<&Box::Position, &Box::SetPosition>(
      box, middle - way, kSeconds, {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

bool GuideInfo::EndsAnimation() const { return UIUtil::WasPressed(); }

// --- And on ---

void GuideInfo::PlayNext() {
  GuideModule& guide = GameManager::GuideModule();
  // Another page belongs to the same step: the highlights are taken down, but the view, its phase
  // and the hold on the camera stay.
  if (HasNextDialog()) {
    StopCurStepGuide();
    ShowNextDialog();
    return;
  }
  SetWaiting(false);  // what it speaks of may have gone with the tap
  // A tap can reach this by more than one path; whoever comes second finds the step over and
  // leaves, so the next guide isn't added twice.
  if (std::exchange(phase_, Phase::Over) == Phase::Over) return;
  guide.PlayGuide3DArrow();
  guide.StopCurStepGuide();
  StopCurStepGuide();
  camera_.End();
  if (template_.guideNext.empty()) return guide.CloseMaskIeEnumerable(*object);
  // The veil bridges the gap between two steps, until Begin of a following one closes it.
  guide.ShowMask();
  guide.AddNextGuideNum(template_.guideNext);
  object->Destroy();
}

void GuideInfo::OnClickNext() {
  LogInfo("click {}", object->name);
  // A player who taps beside the target again and again wants to get away: they are offered to skip the
  // lesson.
  ++clickNextBtnCount_;
  // If kSkipCd were 3, the fourth tap would show the skip button and the eighth would skip the
  // lesson.
  if (clickNextBtnCount_ > GuideModule::kSkipCd) skipBtn->object->SetActive(true);
  if (clickNextBtnCount_ > 2 * GuideModule::kSkipCd + 1) return OnClickSkip();
  if (!template_.isCanClickNext) return AnswerTap(true);
  PlayNext();
}

void GuideInfo::AnswerTap(bool onSomething) {
  // The hint to do this first appears only if there is something to do and the tap met something;
  // taps on empty ground get no answer.
  if (onSomething && (GetActiveObject() || GetFocus3dObject())) Toast("guide_first");
}

// Before the tap does anything: whoever has come for something else needn't send the fairy away first.
void GuideInfo::OnIslandTap() {
  GuideModule& guide = GameManager::GuideModule();
  const SelectableBase* tapped = Run::Get<PlayerControlsMouse>().GetCurSelectObject();
  // A tap on what the guide lets the player click is part of the lesson and goes on to its object.
  if (tapped && guide.Is3DObjectCanClick(*tapped->object)) return;
  // A step that holds the player answers with the hint; one that leaves them free is given up for
  // whatever else they tapped.
  if (!LeavesFree()) return AnswerTap(tapped);
  if (tapped) guide.GiveUp();
}

// Under a veil the back key first offers to skip the lesson, and turns the page.
void GuideInfo::GoBack() {
  // The visible skip button is the memory of the first press: that one shows it, and the next one
  // skips.
  if (skipBtn->object->ActiveSelf()) return OnClickSkip();
  skipBtn->object->SetActive(true);
  if (template_.isCanClickNext) PlayNext();
}

void GuideInfo::OnTap(const Button& button) {
  if (cross_ == &button) return GameManager::GuideModule().GiveUp();
  // The lifted objects are held by references that may have become empty, hence the test before
  // the comparison.
  const auto isAround = [&](const Ref<Object>& target) { return target && button.object->IsChildOf(target); };
  if (template_.isCanClickNext && std::ranges::any_of(lifted_, isAround)) Forget(EndAfterTap(Life()));
}

// The button itself comes first, and its feature may have ended the step. Who does what the fairy speaks of
// needs no more of her words.
Task<> GuideInfo::EndAfterTap(std::stop_token stop) {
  // After that each PlayNext uses up one page until the last one ends the step, so all remaining
  // words are passed over at once.
  co_await NextFrame(stop);
  while (!IsOver()) PlayNext();
}

void GuideInfo::OnClickSkip() {
  if (std::exchange(phase_, Phase::Over) == Phase::Over) return;
  GuideModule& guide = GameManager::GuideModule();
  // Read before the skip below, which may change the current guide, so that the event names the
  // one that was skipped.
  const int skipped = guide.GetCurrentGuideId();
  StopCurStepGuide();
  camera_.End();
  // From here on only locals are used, as this view is on its way out.
  object->Destroy();
  guide.OnClickSkip(true);
  FirebaseAnalyticsUtil::SendEvent("guideSkip", std::to_string(skipped));
}

void GuideInfo::StopCurStepGuide() {
  GuideStepPlayer::StopCurStepGuide();
  // The lists are emptied as they are read, so a second call, as at the end of a step with several
  // pages, undoes nothing twice. Objects that were destroyed in the meantime are passed over.
  for (const Ref<Object>& thing : std::exchange(blinking_, {}))
    if (thing) GuideModule::Resume3DGuideObj(*thing);
  for (const Ref<Object>& target : std::exchange(lifted_, {}))
    if (target) RecoveryLevel(*target);
}

}  // namespace game
