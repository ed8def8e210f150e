/*
 * Checks the clouds over locked plots and the lights on them. Clouds are looked up by the name of
 * their object and must go when the clearing of a plot begins, come back for a friend's land, and
 * stay out of the line of sight to the player's own. Lights are sent by plot id and counted as
 * children of one group.
 */
#include "game/map/plots/MapLockedCloudGroup.h"

#include <gmock/gmock.h>

#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockModule.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/camera/CameraPerspective.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class LockedLandTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

  // A cloud with this name must exist, as the iterator is dereferenced without a look at the end:
  // once for the pointer in the list, once for the cloud.
  static MapLockCloud& CloudOf(int plotId) {
    const std::vector<MapLockCloud*> clouds = MapLockedCloudGroup::GetMapLockedCloud();
    return **std::ranges::find_if(
        clouds, [&](MapLockCloud* cloud) { return cloud->object->name == fmt::format("Cloud_{}", plotId); });
  }
};

TEST_F(LockedLandTest, ACloudLeavesThePlotThatIsBegunAlsoAfterAVisit) {
  MapLockModule& land = GameManager::MapLockModule();
  EXPECT_TRUE(CloudOf(1).object->Active());
  EXPECT_THAT(CloudOf(1).GetConfigData().mapIdList, testing::Contains("1"));
  land.UnlockMap(1);
  test.Play(0.5);
  EXPECT_FALSE(CloudOf(1).object->Active());
  EXPECT_TRUE(CloudOf(2).object->Active());

  // An empty list stands for a friend without any plot, so the cloud must be back although the
  // player has begun that plot.
  land.InitUnlockedPlotData(Repeated<ws::UnlockMapInfo>());
  EXPECT_TRUE(CloudOf(1).object->Active()) << "the friend hasn't begun it";
  land.InitUnlockedPlotData();
  EXPECT_FALSE(CloudOf(1).object->Active());
}

// From near and far, however the player turns and tilts the view.
TEST_F(LockedLandTest, CloudsHideNothingOfThePlayersLand) {
  constexpr int kCleared = 1, kStep = 4;
  MapLockModule& land = GameManager::MapLockModule();
  land.UnlockMap(kCleared);
  test.Play(0.5);
  // The middle of the cleared plot comes first, then every fourth cell of the land that the player
  // starts with.
  std::vector<Vec3> places{
      GridUtil::GetCellPositionFromGridCellIndex(MapLockModule::GetUnlockedPos(kCleared))};
  const auto& [low, high] = MapLockModule::kStart;
  for (int x = low.x; x <= high.x; x += kStep)
    for (int z = low.z; z <= high.z; z += kStep)
      places.push_back(GridUtil::GetCellPositionFromGridCellIndex({x, 0, z}));

  auto& camera = Run::Get<CameraPerspective>();
  std::vector<RayHit> hits;
  int seen = 0, hidden = 0;
  for (const Vec3 middle : places) {
    if (!places::IsFirmGround(GridUtil::GetCellIndexFromWorldPosition(middle))) continue;
    // Two tilts, three distances and eight directions give 48 views of each middle that is firm
    // ground.
    for (const float pitch : {35.f, 50.f})
      for (const float distance : {22.f, 54.f, 90.f})
        for (float yaw = 0; yaw < 360; yaw += 45) {
          camera.SetPose({middle, pitch, yaw, distance});
          const Vec3 eye = camera.GetPose().Position();
          for (const Vec3 place : places) {
            // The nearer the camera, the smaller the circle that is checked: 18 units round the
            // middle at a distance of 54, and 30 at 90.
            if (glm::distance(place, middle) > distance / 3) continue;
            Run::Get<Physics>().CastAll({eye, glm::normalize(place - eye)}, hits);
            ++seen;
            hidden += std::ranges::any_of(hits, [&](const RayHit& hit) {
              // A cloud behind the place hides nothing, so a hit counts only if it is nearer to
              // the eye than the place is.
              return hit.distance < glm::distance(eye, place) && hit.collider->object->Get<MapLockCloud>();
            });
          }
        }
  }
  // Without this, a loop that skipped its places would pass with nothing hidden.
  EXPECT_GT(seen, 10'000);
  EXPECT_EQ(hidden, 0);
}

TEST_F(LockedLandTest, APlotHasOneLightAtMost) {
  Object* group = Object::Create("Lights");
  group->Add<MapLockLightGroup>();
  const auto count = [&] {
    // The frame lets what was sent take effect before the children are counted.
    test.Frame();
    int lights = 0;
    for ([[maybe_unused]] Object* light : group->Children()) ++lights;
    return lights;
  };
  // The position is the same for all, so it is the plot id that tells lights apart: four calls
  // with ids 1, 1, 2, 3 leave three lights. Clearing id 1 leaves two, and id 0 clears the rest.
  for (const int plotId : {1, 1, 2, 3}) MapLockLightGroup::SendCreateLight(Vec3(0), plotId);
  EXPECT_EQ(count(), 3);
  MapLockLightGroup::SendClearMapLight(1);
  EXPECT_EQ(count(), 2);
  MapLockLightGroup::SendClearMapLight(0);
  EXPECT_EQ(count(), 0);
}

}  // namespace
}  // namespace game
