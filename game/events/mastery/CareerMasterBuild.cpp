/*
 * Keeps a building's model and its bubble in step with whether an upgrade is ready. The events
 * only set isStale_, and LateUpdate does the work, so several events in one frame cost a single
 * refresh.
 */
#include "game/events/mastery/CareerMasterBuild.h"

#include "game/art/ModelView.h"
#include "game/events/CareerMasterModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/world/BuildCompleteEvent.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

void CareerMasterBuild::Start() {
  Listen<RefreshCareerMasterBuildStateEvent>([this] { isStale_ = true; });
  Listen<BuildCompleteEvent>([this] { isStale_ = true; });  // which takes all bubbles away
}

void CareerMasterBuild::LateUpdate() {
  // A building site has signs of its own, and on a visit nobody is at home.
  if (!isStale_ || object->Get<Selectable>()->IsBuildingState() != BuildState::BuildComplete || IsVisiting())
    return;
  // Cleared only past the checks above, so a change during building or a visit isn't lost but is
  // shown once they allow it.
  isStale_ = false;
  const bool canUpgrade = GameManager::CareerMasterModule().IsShowRedPoint();
  SetState(canUpgrade);
  GameManager::BubbleModule().Keep<BubbleCareerMasterUpgrade>(*object, canUpgrade);
}

void CareerMasterBuild::SetState(bool canUpgrade) {
  constexpr std::string_view kIdle = "institute", kReady = "institute_ready";
  auto* view = object->Get<ModelView>();
  // Swaps only between these two models: any other is left alone, and the right one isn't shown
  // again.
  if (view && (view->Model() == kIdle || view->Model() == kReady) &&
      view->Model() != (canUpgrade ? kReady : kIdle))
    view->Show(canUpgrade ? kReady : kIdle);
}

}  // namespace game
