#include "game/events/mastery/CareerMasterBuild.h"

#include "game/art/ModelView.h"
#include "game/events/CareerMasterModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"

namespace game {

void CareerMasterBuild::Start() {
  Listen<RefreshCareerMasterBuildStateEvent>([this] { isStale_ = true; });
}

void CareerMasterBuild::LateUpdate() {
  if (!std::exchange(isStale_, false)) return;
  const bool canUpgrade = !GameManager::VisitHomeModule().IsVisitingFriend() &&
                          GameManager::CareerMasterModule().IsShowRedPoint();
  SetState(canUpgrade);
  BubbleModule& bubbles = GameManager::BubbleModule();
  if (!canUpgrade)
    bubbles.Remove<BubbleCareerMasterUpgrade>(*object);
  else if (!bubbles.Get<BubbleCareerMasterUpgrade>(*object))
    bubbles.Create<BubbleCareerMasterUpgrade>(*object);
}

void CareerMasterBuild::SetState(bool canUpgrade) {
  constexpr std::string_view kIdle = "institute", kReady = "institute_ready";
  auto* view = object->Get<ModelView>();
  // A building site has a look of its own.
  if (view && (view->Model() == kIdle || view->Model() == kReady) &&
      view->Model() != (canUpgrade ? kReady : kIdle))
    view->Show(canUpgrade ? kReady : kIdle);
}

}  // namespace game
