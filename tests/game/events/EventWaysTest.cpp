// Where "Go" leads in each of the live events, on an island that has everything.
#include "game/events/ActivityModule.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/rules/IslandPlaces.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "server/content/Content.h"
#include "server/features/LiveEvents.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

// The expedition and the leagues open a scene or a window of their own instead.
bool HasGoButton(const server::LiveEvent& event) {
  // The number in the server's content is read as the client's enum, so both must use the same
  // values.
  const auto type = ActivityType(event.type);
  return type != ActivityType::IsLand && type != ActivityType::Resident && type != ActivityType::Rotation;
}

// The store counts as useful if at least one of its rows is in the state "Usable"; an empty store
// gives false.
bool HasUsable(const BuildStoreDialog& store) {
  const std::vector<BuildStoreRow*> rows = store.object->GetAllInChildren<BuildStoreRow>();
  return std::ranges::any_of(
      rows, [](const BuildStoreRow* row) { return row->look->CurrentStateName() == "Usable"; });
}

TEST(EventWaysTest, GoLeadsToAPlaceOrAWindowInEveryEvent) {
  TaskFarm farm(30);
  for (const server::LiveEvent& event : server::Rows<server::LiveEvent>()) {
    if (!HasGoButton(event)) continue;
    // Each round starts with the camera at the cove, so that its movement is measured from the
    // same place whatever the last event did.
    farm.LookAt(places::kCove);
    const Vec2 before = farm.OnScreen(places::kCove);
    ActivityConf config;
    config.set_activitytype(event.type);
    // Fills the client's config from the server's row, since the jump is decided by these fields.
    config.set_skiptip(event.title + "_desc");
    config.set_skipbuildid(event.building);
    config.set_skipisopenui(event.opens);
    ActivityModule::CommonJump(config);
    farm.test.Play(2);
    // A shift of more than 50 on the screen means that the camera went somewhere; smaller drifts
    // don't count. An event that does not move it must open a window instead.
    const bool hasMoved = glm::distance(before, farm.OnScreen(places::kCove)) > 50;
    EXPECT_TRUE(hasMoved || GameManager::UIModule().HasDialogOpen()) << event.title;
    if (const auto* store = GameManager::UIModule().FindDialog<BuildStoreDialog>())
      EXPECT_TRUE(HasUsable(*store)) << "there is nothing to spend coins on";
    // A window left open would let the next event pass without leading anywhere.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    farm.test.Play(1);
  }
}

}  // namespace
}  // namespace game
