#include "game/tasks/tutorial/NewGuideInfo.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/ViewBuilder.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"

namespace game {

VIEW(NewGuideInfo, View, "Guide/NewGuideInfo")

NewGuideInfo* NewGuideInfo::Open(std::string_view name, Object& parent) {
  const GuideTemplate* found = FindTemplate(name);
  auto* made = found ? Run::Get<Views>().Open<NewGuideInfo>(&parent) : nullptr;
  if (!made) return nullptr;
  made->Use(*found);
  made->but->object->SetActive(!found->guideTypes.empty());
  return made;
}

void NewGuideInfo::OnEnable() { GameManager::SoftGuideModule().DestroyCurrentSoftGuide(); }

void NewGuideInfo::Start() {
  but->onClick.Add([this] { CanClickBut(); });
}

void NewGuideInfo::StartGuide() { Forget(Begin(Life())); }

Task<> NewGuideInfo::Begin(std::stop_token stop) {
  GameManager::GuideModule().CloseMask();
  co_await NextFrame(stop);
  if (!isExecuting_) co_return;
  Forget(PlayGuideAnimation(stop));
  Forget(PlayUIFocusAnim(stop));
  Play3DFocusAnim();
  Publish(GuideEventStartEnd());
}

Task<> NewGuideInfo::PlayUIFocusAnim(std::stop_token stop) {
  co_await WaitForWindow(stop);
  if (!isExecuting_) co_return;
  for (Object* target : GetFocusObject(template_.uiFindTarget)) {
    if (target->LocalScale() == Vec3(0)) target->SetLocalScale(1);
    pulsing_.emplace_back(target);
    GuideModule::FocusUIGuideObj(*target);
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
  isExecuting_ = hasMore;
  StopCurStepGuide();
  if (hasMore) return ShowNextDialog(), this;
  return template_.guideNext.empty() ? nullptr : Open(template_.guideNext, *object->Parent());
}

void NewGuideInfo::StopCurStepGuide() {
  StopPointing();
  if (bubble3D_) bubble3D_->Close();
  for (const Ref<Object>& target : std::exchange(pulsing_, {}))
    if (target) GuideModule::ResumeFocusUIGuideObj(*target);
}

void NewGuideInfo::CanClickBut() {
  for (const int type : std::vector(template_.guideTypes)) GameManager::NewGuideModule().EndGuide(type, true);
}

bool NewGuideInfo::EndsAnimation() const {
  return Run::Get<PlayerControlsMouse>().IsHeld() || Run::Get<CameraPerspective>().GetCameraMove();
}

}  // namespace game
