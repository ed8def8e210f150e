#include "game/map/plots/MapLockedCloudGroup.h"

#include <gmock/gmock.h>

#include "engine/scene/World.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class LockedLandTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override { ASSERT_TRUE(test.PlayToHome()); }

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

  land.InitUnlockedPlotData(Repeated<ws::UnlockMapInfo>());
  EXPECT_TRUE(CloudOf(1).object->Active()) << "the friend hasn't begun it";
  land.InitUnlockedPlotData();
  EXPECT_FALSE(CloudOf(1).object->Active());
}

TEST_F(LockedLandTest, APlotHasOneLightAtMost) {
  Object* group = Object::Create("Lights");
  group->Add<MapLockLightGroup>();
  const auto count = [&] {
    test.Frame();
    int lights = 0;
    for ([[maybe_unused]] Object* light : group->Children()) ++lights;
    return lights;
  };
  for (const int plotId : {1, 1, 2, 3}) MapLockLightGroup::SendCreateLight(Vec3(0), plotId);
  EXPECT_EQ(count(), 3);
  MapLockLightGroup::SendClearMapLight(1);
  EXPECT_EQ(count(), 2);
  MapLockLightGroup::SendClearMapLight(0);
  EXPECT_EQ(count(), 0);
}

}  // namespace
}  // namespace game
