/*
 * Fades a lesson's words in and out as the thing they speak of comes into reach and leaves it.
 * Start makes the view invisible and sets off a repeated Look, which does nothing until StartGuide
 * has let a frame pass and set phase_ to Shown. From then on Look compares the present sight with
 * isInSight_ and fades on a change, while Update keeps the button at the words. PlayNext either
 * goes on within this view or sets phase_ to Over and opens the next one, which its caller has to
 * start.
 */
#include "game/tasks/tutorial/NewGuideInfo.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Group.h"
#include "game/scene/Attention.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(NewGuideInfo, View)

namespace {

constexpr float kLook = 0.25f;  // seconds between two looks at what is in sight

}  // namespace

NewGuideInfo* NewGuideInfo::Open(std::string_view name, Object& parent) {
  auto* made = GuideStepPlayer::Open<NewGuideInfo>(name, parent);
  if (made) made->but->object->SetActive(false);
  return made;
}

void NewGuideInfo::Start() {
  but->onClick.Add([this] { CanClickBut(); });
  Group& shown = *object->GetOrAdd<Group>();
  shown.alpha = 0;
  shown.takesTouches = false;  // it would swallow taps that are meant for a window over it
  Invoke(
      kLook, [this] { Look(); }, kLook);
}

bool NewGuideInfo::IsInSight() const {
  // With no target in the interface the words belong to the island, and any window in front of it
  // hides them.
  if (IsOfIsland()) return GameManager::UIModule().IsIslandInFront();
  const Object* target =
      template_.uiFindTarget.empty() ? FindShown(template_.guideFlyTarget) : GetActiveObject();
  return target && IsInReach(*target) && CanBePressed(*target);
}

void NewGuideInfo::Look() {
  if (phase_ != Phase::Shown) return;
  const bool isInSight = IsInSight();
  // Returns at once, as onLeft puts another window in the place of this one.
  if (onLeft && !isInSight && GameManager::UIModule().IsIslandInFront()) return onLeft();
  // Coming into sight waits until the player's attention is calm; going out of sight doesn't wait.
  if (isInSight == isInSight_ || (isInSight && !Run::Get<Attention>().IsCalm())) return;
  isInSight_ = isInSight;
  Group& shown = *object->GetOrAdd<Group>();
  shown.takesTouches = isInSight_;
  but->object->SetActive(isInSight_ && !template_.guideTypes.empty());
  Tween::To<&Group::alpha>(&shown, isInSight_ ? 1.f : 0.f, 0.2f);
  if (!isInSight_) return StopCurStepGuide();
  chat->ShowDialog();
  PlayGuideAnimation();
  Forget(PlayUIFocusAnim(Life()));
}

void NewGuideInfo::Update() {
  if (isInSight_) GuideStepPlayer::Update();
  if (!but->object->ActiveSelf() || !chat->object->ActiveSelf()) return;
  const Rect words = Box::Of(chat->dialogRect)->OnScreen();
  Box::Of(but->object)->MoveTo({words.Center().x, words.y});
}

void NewGuideInfo::StartGuide() { Forget(Begin(Life())); }

Task<> NewGuideInfo::Begin(std::stop_token stop) {
  GameManager::GuideModule().CloseMask();
  co_await NextFrame(stop);
  if (IsOver()) co_return;
  phase_ = Phase::Shown;
  // Makes the Look below find a change when the target is in reach already, so that the words fade
  // in without waiting for the next round.
  isInSight_ = false;
  Look();
  Play3DFocusAnim();
  Publish(GuideEventStartEnd());
}

Task<> NewGuideInfo::PlayUIFocusAnim(std::stop_token stop) {
  co_await WaitForWindow(stop);
  if (IsOver()) co_return;
  for (Object* target : GetFocusObject(template_.uiFindTarget)) {
    // A target that is still scaled to nothing would have nothing to highlight.
    if (target->LocalScale() == Vec3(0)) target->SetLocalScale(1);
    Highlight(*target);
  }
  if (template_.isArrow) Point();
}

void NewGuideInfo::Play3DFocusAnim() {
  const std::vector<Object*> targets = GetFocusObject(template_.sceneFindTarget);
  if (!targets.empty())
    bubble3D_ = GameManager::BubbleModule().CreateNewGuideBubble(*targets.front(), template_.offset);
}

NewGuideInfo* NewGuideInfo::PlayNext() {
  const bool hasMore = HasNextDialog();
  // Keeps the repeated Look from showing this view again before the caller has removed it.
  if (!hasMore) phase_ = Phase::Over;
  StopCurStepGuide();
  if (hasMore) {
    ShowNextDialog();
    return this;
  }
  return template_.guideNext.empty() ? nullptr : Open(template_.guideNext, *object->Parent());
}

void NewGuideInfo::CanClickBut() {
  // Goes through a copy: ending a lesson closes its window, which may be this one, and template_
  // would go with it.
  for (const int type : std::vector(template_.guideTypes)) GameManager::NewGuideModule().EndGuide(type, true);
}

bool NewGuideInfo::EndsAnimation() const {
  return Run::Get<PlayerControlsMouse>().IsHeld() || Run::Get<CameraPerspective>().GetCameraMove();
}

}  // namespace game
