#include "game/events/mastery/CareerMasterBuild.h"

#include "game/events/CareerMasterModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"

// Pending: the institute's second look.
namespace game {

void CareerMasterBuild::Start() {
  Listen<RefreshCareerMasterBuildStateEvent>([this] { isStale_ = true; });
}

void CareerMasterBuild::LateUpdate() {
  if (!std::exchange(isStale_, false)) return;
  BubbleModule& bubbles = GameManager::BubbleModule();
  if (GameManager::VisitHomeModule().IsVisitingFriend() ||
      !GameManager::CareerMasterModule().IsShowRedPoint())
    bubbles.Remove<BubbleCareerMasterUpgrade>(*object);
  else if (!bubbles.Get<BubbleCareerMasterUpgrade>(*object))
    bubbles.Create<BubbleCareerMasterUpgrade>(*object);
}

}  // namespace game
