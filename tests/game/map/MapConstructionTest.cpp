#include "game/map/MapConstruction.h"

#include "game/map/MapLockModule.h"
#include "tests/TestGame.h"

namespace game {
namespace {

bool Shows(const Object& plot, std::string_view part) {
  const Object* found = plot.Find(part);
  return found && found->ActiveSelf();
}

TEST(MapConstructionTest, ThePlayerClearsAPlotBesideTheirLand) {
  TestGame play;
  play.SignUp();
  play.game.Start();
  ASSERT_TRUE(play.PlayToHome());
  MapLockModule& land = GameManager::MapLockModule();
  ASSERT_TRUE(play.PlayUntil([&] { return !land.canUnlockPrefabs.empty(); }));
  MapConstruction& site = *land.canUnlockPrefabs.begin()->second;
  const int plot = site.mapId;
  const IVec3 cell = MapLockModule::GetUnlockedPos(plot);
  EXPECT_TRUE(Shows(*site.object, "Line"));
  EXPECT_FALSE(land.buildCells.Has(cell));

  site.OnShortClick();
  ASSERT_TRUE(play.PlayUntil([&] { return MapUnLockState(site.mapState) == MapUnLockState::UnLocking; }));
  EXPECT_TRUE(Shows(*site.object, "TempBuilding3X3"));
  ASSERT_TRUE(
      play.PlayUntil([&] { return MapUnLockState(site.mapState) == MapUnLockState::ToBeConfirmed; }, 20));
  EXPECT_FALSE(Shows(*site.object, "TempBuilding3X3"));

  site.OnShortClick();
  play.Play(1);
  EXPECT_TRUE(land.buildCells.Has(cell));
  EXPECT_FALSE(site.object->ActiveSelf());
}

}  // namespace
}  // namespace game
