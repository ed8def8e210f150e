/*
 * Finds the object of a building or plot and leads the player to it. The finding functions give
 * null when there is nothing, and the showing ones answer null with false, so a result can be
 * passed on unchecked. Show moves the camera and then runs a callback; ShowAndTap uses that
 * callback to click the building on arrival.
 */
#include "game/tasks/TaskTargets.h"

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/production/BuildTimeManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/ui/ScreenRoom.h"

namespace game {

// --- Finding ---

Object* TaskTargets::Of(Uid uid) {
  const Construction* building = Run::Get<BuildDataManager>().GetConstruction(uid);
  return building ? building->object : nullptr;
}

Object* TaskTargets::FirstOf(int unitId) {
  if (unitId == kPlowland) {
    // The filter accepts any plot, so the choice is left entirely to BestSeen.
    const Soil* plot = Soil::BestSeen([](const Soil&) { return true; });
    return plot ? plot->object : nullptr;
  }
  const std::vector<Uid> uids = Run::Get<BuildDataManager>().GetFactoriesUniqueID(unitId);
  // Pairs compare by their first part first: finished goods without a free slot (true, false) beat
  // a free slot alone (false, true). Among equals max_element keeps the earliest, so the order of
  // the uids decides.
  const auto best = std::ranges::max_element(uids, {}, [](Uid uid) {
    const UserProduct* work = GameManager::BuildTimeManager().GetProduct(uid);
    const bool isReady = work && work->Has(SlotStatus::Complete);
    return std::pair(isReady, GameManager::BuildTimeManager().GetProductEmptyNum(uid) > 0);
  });
  return best == uids.end() ? nullptr : Of(*best);
}

Object* TaskTargets::UnfinishedOf(int unitId) {
  if (unitId == kPlowland) return nullptr;
  for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(unitId)) {
    if (unit->buildState != BuildState::BuildComplete) return Of(unit->uid);
  }
  return nullptr;
}

// --- Showing ---

bool TaskTargets::Show(Object* target, bool guide, std::function<void()> arrived) {
  if (!target) return false;
  if (arrived) {  // something opens there, and the buttons needn't come back until then
    // std::function needs a copyable callable, so the hold sits in a shared pointer. It ends when
    // the last copy of the callback is gone.
    auto room = std::make_shared<Hold>(Run::Get<ScreenRoom>().TakeFor());
    arrived = [room = std::move(room), open = std::move(arrived)] { open(); };
  }
  auto& camera = Run::Get<CameraPerspective>();
  camera.FocusCameraOnGameObject(*target, {.onComplete = arrived});
  if (guide) GameManager::BubbleModule().CreateGuideBubble(*target);
  // The camera tells nobody when it is there already.
  if (arrived && !camera.GetCameraMove()) arrived();
  return true;
}

bool TaskTargets::ShowAndTap(Object* building) {
  // The tap may come much later than this call, and Tap tests for null again when it runs.
  return Show(building, false, [building = Ref(building)] { Tap(building); });
}

bool TaskTargets::Tap(Object* building) {
  SelectableBase* selectable = building ? building->Get<SelectableBase>() : nullptr;
  if (selectable) selectable->OnShortClick();
  // The pointer turns into a bool: true when there was something to click.
  return selectable;
}

}  // namespace game
