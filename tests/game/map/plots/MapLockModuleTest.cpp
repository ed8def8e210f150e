/*
 * Checks which land is the player's, which plots can be unlocked next and which cells can be built
 * on. The fixture picks two plots by the rule of neighbourhood, and the tests then change the
 * server's plots, visit a friend, or call the unlocking directly. After a change on the server the
 * client has to reload and play on before its land is compared.
 */
#include "game/map/plots/MapLockModule.h"

#include "engine/render/RenderWorld.h"
#include "game/map/MapManager.h"
#include "game/map/roads/RoadManager.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/shell/Reconnection.h"
#include "server/features/Island.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// Works on a plot that can be unlocked and one behind it that can't be yet, found anew from the
// plot data instead of by fixed ids.
class MapLockModuleTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    // Finds a plot beside the player's land, and one behind that plot.
    for (const UnlockedPlotData& plot : land.GetUnlockedPlotData()) {
      const IVec3 center = GridUtil::GetPos(plot.pos);
      const UnlockedPlotData* next = land.GetUnlockedPlotDataByPos(center - IVec3(0, 0, 3));
      // The two ids are set together, so the check of `beside` below covers `behind` too. With
      // several matches the last one stays.
      if (next && land.CheckMapIsCanUnLock(center) && !land.CheckMapIsCanUnLock(center - IVec3(0, 0, 3))) {
        beside = plot.id;
        behind = next->id;
      }
    }
    ASSERT_NE(beside, 0);
    cell = MapLockModule::GetUnlockedPos(beside);
  }
  // Replaces the whole set of plots, so a plot that isn't in `plots` is taken from the player. The
  // client learns of it by the reload and the two seconds after it.
  void ServerSays(std::map<int, server::Plot> plots) {
    test.server.realm.Do([&] { ServerPlayer().Edit<server::Island>().plots = plots; });
    engine::Run::Get<Reconnection>().ReloadData();
    test.Play(2);
  }

  MapLockModule& land = GameManager::MapLockModule();
  int beside = 0, behind = 0;
  IVec3 cell{0};  // in the middle of the plot `beside`
};

TEST_F(MapLockModuleTest, TheLandFollowsTheServersState) {
  const Ref<MapConstruction> site = land.unlockPrefabs.at(beside);
  ServerSays({{beside, {.isLand = true}}});
  EXPECT_TRUE(land.CheckGridCanBuildByPos(cell, kTree));
  EXPECT_FALSE(site->object->ActiveSelf());
  EXPECT_FALSE(land.canUnlockPrefabs.contains(beside));
  EXPECT_TRUE(land.canUnlockPrefabs.contains(behind));

  // Going back must undo everything: the site shows again, and `behind` loses the neighbour that
  // made it unlockable.
  ServerSays({});
  EXPECT_FALSE(land.CheckGridCanBuildByPos(cell, kTree));
  EXPECT_FALSE(land.CheckUnlockMapCell(cell));
  EXPECT_TRUE(site->object->ActiveSelf());
  EXPECT_TRUE(land.canUnlockPrefabs.contains(beside));
  EXPECT_FALSE(land.canUnlockPrefabs.contains(behind));
}

TEST_F(MapLockModuleTest, AVisitLeavesThePlayersLandAsItWas) {
  const Ref<MapConstruction> own = land.unlockPrefabs.at(beside), friends = land.unlockPrefabs.at(behind);
  ServerSays({{beside, {.isLand = true}}});
  // One cell is marked as taken by hand. If the visit rebuilt the player's cells from the plots,
  // this mark would be gone at the end.
  land.buildCells.Set(cell, false);
  ws::GetFriendAssetResp visited;
  // The friend owns just the plot that the player lacks, so either land showing through in the
  // other is noticed.
  visited.add_maplist()->set_mapid(behind);
  visited.mutable_maplist(0)->set_mapstatus(int(MapUnLockState::UnLocked));

  land.InitUnlockedPlotData(visited.maplist());
  EXPECT_TRUE(own->object->ActiveSelf());
  EXPECT_FALSE(friends->object->ActiveSelf());
  EXPECT_TRUE(land.canUnlockPrefabs.empty());

  // Without a list the module returns to the player's own plots.
  land.InitUnlockedPlotData();
  EXPECT_FALSE(own->object->ActiveSelf());
  EXPECT_TRUE(friends->object->ActiveSelf());
  EXPECT_TRUE(land.canUnlockPrefabs.contains(behind));
  EXPECT_FALSE(land.buildCells.IsFree(cell));
  EXPECT_FALSE(land.buildCells.Has(MapLockModule::GetUnlockedPos(behind)));
}

TEST_F(MapLockModuleTest, ARefusedPlotMakesTheNextNoDearer) {
  test.critic.Expect("this plot can't be unlocked");
  // `behind` doesn't touch the player's land, so the request is refused and the count for the next
  // plot must stay at 1.
  land.UnlockMap(behind);
  test.Play(1);
  EXPECT_EQ(land.NextPlot(), 1);
}

TEST_F(MapLockModuleTest, NobodyGetsAPlotByBuyingTheTimeOfOneThatWasNeverBegun) {
  test.critic.Expect("this plot isn't being cleared");
  GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Unlock, 0, 0, 0, behind);
  test.Play(1);
  test.server.realm.Do([&] { EXPECT_TRUE(ServerPlayer().Get<server::Island>().plots.empty()); });
}

// The cells run from x = 29 to 33: wild land, free, water, free, taken. A farmhouse gets "rgrgr",
// a bridge is green on the water at 31 alone, and unit 0 is green everywhere.
TEST_F(MapLockModuleTest, TilesAreRedOnWildLandOnWaterAndUnderBuildings) {
  MapGridEditCtrl& grid = GameManager::MapManager().Grid();
  const auto tiles = [&](const CellRect& cells, int unitId) {
    grid.UpdataGridMapPlane(cells, unitId);
    RenderWorld world;
    grid.Show(world);
    std::string colors;
    for (const Mark& mark : world.marks) colors += mark.fill.g > mark.fill.r ? 'g' : 'r';
    return colors;
  };
  const CellRect row{{29, 0, 53}, {33, 0, 53}};
  GameManager::RoadManager().terrain.Set({31, 0, 53}, Tile{.type = 201});
  land.buildCells.Set(IVec3(33, 0, 53), false);
  EXPECT_EQ(tiles(row, kFarmhouse), "rgrgr");
  EXPECT_EQ(tiles(row, kBridge), "rrgrr");
  EXPECT_EQ(tiles(row, 0), "ggggg");
}

}  // namespace
}  // namespace game
