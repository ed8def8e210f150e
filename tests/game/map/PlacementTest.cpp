/*
 * Checks which cells a building covers, whether it may stand there and which place is proposed for
 * a new one. The first tests work on bare land: they mark cells in buildCells as free or taken,
 * lay paths in the road manager's floors and then ask Placement for a verdict or a place. The
 * later ones play a whole farm up to the home island, turn the camera and check the proposals
 * against fields, paths and whatever hides them from view. Both kinds share the state of the
 * current run, so what a test builds or marks changes the next proposal.
 */
#include "game/map/Placement.h"

#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/MeetShape.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"
#include "game/art/ModelView.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/BuildRules.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Craftable.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "server/features/Island.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

std::string Span(const CellRect& cells) {
  return fmt::format("x {}..{} z {}..{}", cells.min.x, cells.max.x, cells.min.z, cells.max.z);
}

TEST(GridUtilTest, CellsAndPlacesFitEachOther) {
  // Cells are 2 wide and the map begins at -152: (151.9 + 152) / 2 is 151.95, which gives cell
  // 151. The height plays no part.
  EXPECT_EQ(GridUtil::GetCellIndexFromWorldPosition({-152, 7, 151.9f}), IVec3(0, 0, 151));
  // Rounded down, not towards zero: (-152.5 + 152) / 2 is -0.25 and gives -1. Cutting off the
  // fraction would give 0, a cell of the map.
  EXPECT_EQ(GridUtil::GetCellIndexFromWorldPosition({-152.5f, 0, 152}), IVec3(-1, 0, 152))
      << "not cut to the map";
  // The position is the middle of the cell: 151 * 2 - 152 + 1 is 151, and for cell 0 it is -151.
  EXPECT_EQ(GridUtil::GetCellPositionFromGridCellIndex({151, 0, 0}), Vec3(151, 0, -151));
  EXPECT_EQ(GridUtil::GetPos(GridUtil::GetPosStr({7, 0, 130})), IVec3(7, 0, 130));
  // Positions are read from text, so they may hold the extremes of int. The rectangle must not
  // wrap around there: it keeps its 3 by 3 cells, and its right end stays beyond the map.
  EXPECT_EQ(GridUtil::GetCells(GridUtil::GetPos("2147483647,0,-2147483648"), IVec3(3)).Count(), 9);
  EXPECT_GT(GridUtil::GetCells(GridUtil::GetPos("2147483647,0,0"), IVec3(3)).max.x, GridUtil::kCells);

  const struct {
    IVec3 size;
    int turns;
    const char* covers;
  } kCases[] = {{{1, 0, 1}, 0, "x 10..10 z 10..10"},
                {{2, 0, 3}, 0, "x 9..10 z 9..11"},
                {{2, 0, 3}, 1, "x 9..11 z 9..10"},
                {{2, 0, 3}, 2, "x 9..10 z 9..11"},
                {{4, 0, 4}, 3, "x 8..11 z 8..11"}};
  // The rectangle begins half a size, rounded down, below the given cell: size 4 at 10 begins at 8
  // and ends at 11, size 3 covers 9 to 11. An odd number of turns swaps width and depth, an even
  // one changes nothing.
  for (const auto& c : kCases)
    EXPECT_EQ(Span(GridUtil::GetCells({10, 5, 10}, GridUtil::Turned(c.size, c.turns))), c.covers);
}

class PlacementTest : public testing::Test {
 protected:
  PlacementTest() {
    GameManager::ConfigModule().Init();
    land.InitData();
  }
  // Declared before the references, since members are initialized in this order and placement is
  // taken from the run.
  engine::Run run;
  MapLockModule& land = GameManager::MapLockModule();
  Placement& placement = run.Get<Placement>();
};

TEST_F(PlacementTest, BuildingsNeedFreeLandOfThePlayer) {
  const auto isBlocked = [&](IVec3 cell, int dir = 0) {
    return placement.CheckBuildIsOverLay(kBakery, cell, dir);
  };
  const IVec3 size = Placement::GetBuildBoundsById(kBakery);
  ASSERT_EQ(size, IVec3(3, 1, 2)) << "the cases below are for that size";
  // At x 50 and z 50 the bakery covers x 49..51 and z 49..50, which is what the taken cells below
  // are made of.
  EXPECT_FALSE(isBlocked({50, 0, 50}));
  // Three cells wide, it would cover x 29..31. One step further it covers 30..32 and fits, so the
  // land begins at x 30.
  EXPECT_TRUE(isBlocked({30, 0, 50})) << "its left side would lie beyond the land";
  EXPECT_FALSE(isBlocked({31, 0, 50}));
  EXPECT_TRUE(isBlocked({200, 0, 50})) << "no such cell";

  land.buildCells.Set(Placement::GetCells(kBakery, {50, 0, 50}, 0), false);
  // Here it would cover x 51..53 and share column 51 with the taken cells. From 53 on it covers
  // 52..54 and is clear of them.
  EXPECT_TRUE(isBlocked({52, 0, 50}));
  EXPECT_FALSE(isBlocked({53, 0, 50}));
  EXPECT_FALSE(isBlocked({52, 0, 52}, 0));
  // Turned once it is 2 wide and 3 deep: x 51..52 and z 50..52, which meets the taken cell at x
  // 51, z 50.
  EXPECT_TRUE(isBlocked({52, 0, 51}, 1)) << "turned it reaches down to the other one";
}

TEST(GrownPlacementTest, TheGameAndItsServerAgreeOnWhatIsFree) {
  // A local type, so that the protected members of Farm that the test needs can be made public.
  struct Grown : Farm {
    Grown() : Farm(Level{12}) {}
    using Farm::ServerPlayer, Farm::test;
  } farm;
  ASSERT_TRUE(farm.test.PlayToHome());
  farm.test.Play(2);
  constexpr CellRect kMap{{0, 0, 0}, {GridUtil::kCells - 1, 0, GridUtil::kCells - 1}};
  std::vector<bool> free;
  // The server's island is read inside its realm. Just plain flags leave it, one for each cell in
  // the order of kMap.
  farm.test.server.realm.Do([&] {
    const auto& island = farm.ServerPlayer().Get<server::Island>();
    const CellSet land = server::Land(island);
    for (const IVec3 cell : kMap)
      free.push_back(land.IsFree(cell) && places::IsFirmGround(cell) &&
                     !BuildRules::IsBound(server::TileAt(island.terrain, cell).value_or(0)));
  });
  // Without this check two sides that both call the whole map blocked would agree and pass.
  EXPECT_GT(std::ranges::count(free, true), 100);
  std::string disputed;
  size_t next = 0;
  // Both loops walk kMap in the same order, so next finds the flag of the cell. One side says free
  // and the other blocked, so equal values mean that they disagree.
  for (const IVec3 cell : kMap)
    if (free[next++] == Run::Get<Placement>().CheckBuildIsOverLay(kTree, cell, 0))
      disputed += GridUtil::GetPosStr(cell) + " ";
  EXPECT_EQ(disputed, "");
}

TEST_F(PlacementTest, ANewBuildingGoesToTheNearestFreePlace) {
  const auto placeOf = [&](int unitId, IVec3 center) {
    return GridUtil::GetCellIndexFromWorldPosition(placement.GetBuildInitPos(unitId, center));
  };
  land.buildCells.Clear();
  // After Clear the start land is marked as taken, so that no cell is left for a building.
  land.buildCells.Set(MapLockModule::kStart, false);
  // With no room at all the search hands back the cell it was asked for, although nothing may be
  // built there.
  EXPECT_EQ(placeOf(305, {50, 0, 50}), IVec3(50, 0, 50)) << "all is taken: the player has to find a place";
  land.buildCells.Set(CellRect{{32, 0, 70}, {34, 0, 72}}, true);
  EXPECT_LT(placeOf(305, {50, 0, 50}).x, 35) << "however far the only free lawn is";
  land.buildCells.Set(CellRect{{52, 0, 52}, {54, 0, 54}}, true);
  const IVec3 found = placeOf(305, {50, 0, 50});
  // Only that the place is free is asked, not which one it is.
  EXPECT_FALSE(placement.CheckBuildIsOverLay(305, found, 0));
}

TEST_F(PlacementTest, ANewBuildingOrFieldLeavesPathsOpenWhileThereIsOtherRoom) {
  constexpr int kCottage = 305;
  constexpr IVec3 kBesidePath(51, 0, 50);
  TileLayer& floors = GameManager::RoadManager().floors;
  // The path is the column x 52, right beside the cell from which the places are sought.
  for (const IVec3 cell : CellRect{{52, 0, 41}, {52, 0, 82}}) floors.Set(cell, Tile{Tile::kEarthRoad});
  const auto coversPath = [&](int unitId) {
    const IVec3 cell =
        GridUtil::GetCellIndexFromWorldPosition(placement.GetBuildInitPos(unitId, kBesidePath));
    EXPECT_FALSE(placement.CheckBuildIsOverLay(unitId, cell, 0));
    const CellRect covered = Placement::GetCells(unitId, cell, 0);
    // Only the columns are compared, which is enough for a path that is one cell wide and runs
    // along z.
    return covered.min.x <= 52 && covered.max.x >= 52;
  };
  EXPECT_FALSE(coversPath(kCottage));
  EXPECT_FALSE(coversPath(kPlowland));

  Object* plot = Object::Create("plot");
  // A field stands right beside the path now, so one of its four neighbours is a path cell. The
  // next field should join it on another side.
  Placement::UpdateObjectPosition(*plot, kPlowland, GridUtil::GetCellPositionFromGridCellIndex(kBesidePath),
                                  0);
  plot->Add<Craftable>();
  plot->Add<Soil>(OnIsland::Own);
  land.buildCells.Set(kBesidePath, false);
  EXPECT_FALSE(coversPath(kPlowland)) << "nor when fields grow together";

  land.buildCells.Clear();
  // The only room left is x 51..53, with the path through its middle. Leaving the path open is a
  // wish, and the building is still given a place.
  land.buildCells.Set(CellRect{{51, 0, 48}, {53, 0, 52}}, true);
  EXPECT_TRUE(coversPath(kCottage)) << "there is no other room";
}

TEST_F(PlacementTest, ANewBuildingStandsByAPathOrAmongItsLikeRatherThanAlone) {
  constexpr int kCottage = 305, kCandyShop = 3905;
  const auto placeOf = [&](int unitId) {
    return GridUtil::GetCellIndexFromWorldPosition(placement.GetBuildInitPos(unitId, IVec3(50, 0, 50)));
  };
  // The place without neighbours or paths, kept to compare the later ones with.
  const IVec3 alone = placeOf(kCottage);
  EXPECT_LT(glm::length(Vec3(alone - IVec3(50, 0, 50))), 2);

  const IVec3 home(50, 0, 56);
  // The neighbour has to be in the records and its cells have to be taken. The record lets the
  // cottage find its like, the cells keep the two from overlapping.
  Run::Get<BuildDataManager>().builtConstructions[1] = {.uid = 1, .unitId = kFarmhouse, .pos = home};
  land.buildCells.Set(Placement::GetCells(kFarmhouse, home, 0), false);
  const IVec3 among = placeOf(kCottage);
  EXPECT_GT(among.z, alone.z);
  EXPECT_LE(glm::length(Vec3(among - home)), 6);
  // The house that drew the cottage over leaves the candy shop where the cottage stood at first.
  EXPECT_EQ(placeOf(kCandyShop), alone) << "workshops stand elsewhere";

  for (int z = 41; z <= 82; ++z) GameManager::RoadManager().floors.Set({46, 0, z}, Tile{Tile::kEarthRoad});
  // The path lies in column 46, so a left edge at 47 means that the shop touches it.
  EXPECT_EQ(Placement::GetCells(kCandyShop, placeOf(kCandyShop), 0).min.x, 47);
}

TEST_F(PlacementTest, OnlyTheNextLampOfARowStandsOnThePavement) {
  constexpr int kLamp = 53505;
  RoadManager& roads = GameManager::RoadManager();
  // The optional cell is the lamp placed before. Empty stands for the first lamp, which has no row
  // to continue.
  const auto isOnPavement = [&](std::optional<IVec3> besides) {
    return roads.HasTile(GridUtil::GetCellIndexFromWorldPosition(placement.GetBuildInitPos(kLamp, besides)));
  };
  const IVec3 view = GridUtil::GetCellIndexFromWorldPosition(Run::Get<TheCamera>().ViewCenter());
  // Pavement of 7 by 7 cells is laid round both places where the search may begin. So neither
  // answer can come from a lack of pavement nearby.
  for (const IVec3 middle : {view, IVec3(50, 0, 50)})
    for (const IVec3 cell : CellRect{middle - IVec3(3, 0, 3), middle + IVec3(3, 0, 3)})
      roads.floors.Set(cell, Tile{Tile::kEarthRoad});
  EXPECT_TRUE(isOnPavement(IVec3(50, 0, 50)));
  EXPECT_FALSE(isOnPavement({}));
}

TEST_F(PlacementTest, ARecommendedPlaceComesFirstWhileItIsFree) {
  const auto placeOf = [&] {
    return GridUtil::GetCellIndexFromWorldPosition(placement.GetBuildInitPos(kBakery, IVec3(40, 0, 50)));
  };
  const IVec3 recommended = GridUtil::GetPos(BuildingInfo::GetBuildRecommendedPosition(kBakery, 1));
  // The recommended cell wins although the search was asked to begin at x 40.
  EXPECT_EQ(placeOf(), recommended);
  land.buildCells.Set(recommended, false);
  // With that cell taken the place is sought round the given one again, and is found one cell
  // beside it.
  EXPECT_EQ(placeOf(), IVec3(41, 0, 50));
}

TEST_F(PlacementTest, TwoObjectsChangePlacesInTheRegistry) {
  UserResourceManager& units = GameManager::UserResourceManager();
  Object *tree = Object::Create("tree"), *plot = Object::Create("plot");
  const IVec3 left(40, 0, 50), right(41, 0, 50);
  units.AddToConstructionAssets(left, *tree, kTree);
  units.AddToConstructionAssets(right, *plot, kPlowland);
  // Both moves go in as one batch. Done one after the other, the first would overwrite the entry
  // that the second still has to move.
  units.UpdateBatchData({{left, right}, {right, left}});
  EXPECT_EQ(units.GetConstructionAsset(left), plot);
  EXPECT_EQ(units.GetConstructionAsset(right), tree);
}

TEST_F(PlacementTest, APlotCanBeUnlockedWhereItTouchesLandAlongAnEdge) {
  EXPECT_TRUE(land.CheckMapIsCanUnLock({31, 0, 39}));
  EXPECT_FALSE(land.CheckMapIsCanUnLock({28, 0, 39})) << "only a corner";
  land.buildCells.Set(MapLockModule::kStart, false);
  // All cells of the start land are taken by now, so the answer depends on whose land it is and
  // not on what is free.
  EXPECT_TRUE(land.CheckMapIsCanUnLock({31, 0, 39})) << "what stands there makes no difference";
}

class NewIslandTest : public testing::Test, protected Farm {};

TEST_F(NewIslandTest, WhatMakesSomethingIsOfferedInSightAndNearTheFieldsWhereverThePlayerLooks) {
  constexpr IVec3 kFields(51, 0, 57), kTown(51, 0, 77);
  constexpr float kNear = 16;
  ASSERT_TRUE(test.PlayToHome());
  // The town is 20 cells from the fields. A place less than 16 cells from the fields can't come
  // from looking there alone.
  LookAt(GridUtil::GetCellPositionFromGridCellIndex(kTown));
  for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
    const bool makes =
        building.buildingType == BuildingType::Till || building.buildingType == BuildingType::Factory;
    if (building.buildConfig.empty() || !makes) continue;
    const Vec3 place = Run::Get<Placement>().GetBuildInitPos(building.id, {});
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(place);
    EXPECT_LT(glm::length(Vec3(cell - kFields)), kNear)
        << building.name << " at " << Placement::GetPosString(cell);
    // Nothing is built here: the bounds of the model are tested at the place where it would stand.
    const Bounds& size = Run::Get<ModelLibrary>().Get(ItemArt::GetPathByUnitId(building.id)).bounds;
    // The place is that of one cell. For an even size the middle of the covered cells lies between
    // two of them, so it has to be worked out.
    const Vec3 middle = GridUtil::GetCenterOfGridArea(place, Placement::GetBuildBoundsById(building.id));
    EXPECT_EQ(SeeThrough::HiddenPart(size, middle), 0) << building.name;
  }
}

TEST_F(NewIslandTest, AHomeIsProposedBeforeNothingThatThePlayerUses) {
  ASSERT_TRUE(test.PlayToHome());
  int used = 0;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    if (BuildDataManager::IsGarnishId(unit.unitId)) continue;
    const Object* building = GameManager::UserResourceManager().GetConstructionAsset(unit.pos);
    if (!building) continue;
    // What stands before a building depends on the camera, so both counts are taken from this same
    // view.
    LookAt(building->Position());
    const size_t before = SeeThrough::CountBefore(*building);
    Construction* home = Construction::CreateBuildMode(
        kFarmhouse, Run::Get<Placement>().GetBuildInitPos(kFarmhouse, unit.pos));
    // One frame passes before the second count, so that the new home takes part in the scene.
    test.Frame();
    EXPECT_EQ(SeeThrough::CountBefore(*building), before) << building->name;
    // Removed at once, or it would stand before the next building and spoil its first count.
    home->object->DestroyNow();
    ++used;
  }
  // Keeps the test from passing because the loop has skipped nearly everything.
  EXPECT_GT(used, 20);
}

TEST_F(NewIslandTest, NoBuildingIsProposedAcrossAPath) {
  ASSERT_TRUE(test.PlayToHome());
  const auto coversPath = [](int unitId, IVec3 cell) {
    for (const IVec3 covered : Placement::GetCells(unitId, cell, 0))
      if (GameManager::RoadManager().HasTile(covered)) return true;
    return false;
  };
  for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
    if (building.buildConfig.empty() || BuildDataManager::IsGarnishId(building.id)) continue;
    // The places written in the configuration are checked as well as those that the search finds
    // from many points.
    for (const BuildConfig& copy : building.buildConfig)
      if (!copy.buildPos.empty())
        EXPECT_FALSE(coversPath(building.id, GridUtil::GetPos(copy.buildPos))) << building.name;
    // Seven by seven centres, four cells apart: x 36 to 60 and z 52 to 76.
    for (const IVec3 center : CellRect{{9, 0, 13}, {15, 0, 19}}) {
      const Vec3 place = Run::Get<Placement>().GetBuildInitPos(building.id, center * 4);
      const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(place);
      EXPECT_FALSE(coversPath(building.id, cell)) << building.name << " at " << Placement::GetPosString(cell)
                                                  << ", seen from " << Placement::GetPosString(center * 4);
    }
  }
}

TEST_F(NewIslandTest, TheFarmsFirstBuildingsAreProposedInTheOpenNearTheFields) {
  constexpr float kNear = 15;  // cells
  ASSERT_TRUE(test.PlayToHome());
  const Vec3 field(Soil::GetSoils().front()->GetGridPos());
  for (const int unitId : {kFeedMill, kChickenCoop}) {
    IVec3 cell(0);
    // Two views, so that a good place doesn't depend on where the player happens to look.
    for (const IVec3 seen : {IVec3(50, 0, 67), IVec3(60, 0, 75)}) {
      LookAt(GridUtil::GetCellPositionFromGridCellIndex(seen));
      Run::Get<BuildManager>().StartBuilding(unitId, BuildUseType::Normal);
      test.Play(1);
      BuildEdit* frame = BuildEdit::Find();
      // Stops the test here, as the lines below follow both pointers.
      ASSERT_TRUE(frame && frame->selectObject);
      cell = frame->selectObject->Craft().Cell();
      EXPECT_LT(glm::distance(field, Vec3(cell)), kNear) << unitId;
      EXPECT_EQ(SeeThrough::CountBefore(*frame->selectObject->object), 0u) << unitId << " is hidden";
      // Ends this attempt before the next view, as the cell is to be proposed anew there.
      frame->Cancel();
      test.Play(1);
    }
    // The next one has to find room beside it.
    GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unitId, cell, 0), false);
  }
}

TEST_F(NewIslandTest, EachNewFieldJoinsTheOthers) {
  ASSERT_TRUE(test.PlayToHome());
  std::optional<IVec3> last;
  for (int fields = 0; fields < 20; ++fields) {
    // The first field is sought without a hint, each later one from the field before it.
    const Vec3 place = Run::Get<Placement>().GetBuildInitPos(kPlowland, last);
    last = GridUtil::GetCellIndexFromWorldPosition(place);
    int beside = 0;
    for (const IVec3 way : {IVec3(1, 0, 0), IVec3(-1, 0, 0), IVec3(0, 0, 1), IVec3(0, 0, -1)})
      beside += Soil::CheckPositionIsSoil(*last + way);
    EXPECT_GT(beside, 0) << "field " << fields << " at " << Placement::GetPosString(*last);
    Object* plot = Object::Create("plot");
    Placement::UpdateObjectPosition(*plot, kPlowland, place, 0);
    plot->Add<Craftable>();
    // The proposal becomes a real field, so that the next one can join it. The taken cell below
    // keeps the same place from being proposed twice.
    plot->Add<Soil>(OnIsland::Own);
    GameManager::MapLockModule().buildCells.Set(*last, false);
  }
}

// Of all that the camera sees of the thing, or would see if nothing stood before it.
float ShareBehindOthers(const Object& thing) {
  // Looks through a grid of 12 by 12 points, at most 144 rays, and counts those that meet the
  // thing and those that something else stops first.
  constexpr int kSteps = 12;
  constexpr float kAspect = 16.f / 9, kTouching = 0.4f;
  const Eye eye = Run::Get<Stage>().MainCamera()->GetEye();
  const Bounds size = thing.Get<ModelView>()->Size();
  Vec2 low(INFINITY), high(-INFINITY);
  // Each of the three bits picks one side of the box. Corner 5 has bits 1 and 4 and is the right,
  // lower, far one in the thing's own axes. The eight points give the frame in the picture.
  for (int corner = 0; corner < 8; ++corner) {
    const Vec3 side(corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f);
    const Vec2 seen(eye.ToPicture(thing.ToWorld(size.Center() + side * size.Size()), kAspect));
    low = glm::min(low, seen), high = glm::max(high, seen);
  }
  int all = 0, hidden = 0;
  for (int x = 0; x < kSteps; ++x)
    for (int y = 0; y < kSteps; ++y) {
      // The half step puts each ray in the middle of its square, so none runs along the edge of
      // the frame.
      const Ray look = eye.Through(low + (high - low) * (Vec2(x, y) + 0.5f) / float(kSteps), kAspect);
      const float distance = MeetShape(thing, look);
      // A negative distance means that the ray misses the thing itself, as the frame is wider than
      // its shape. Such rays count neither as seen nor as hidden.
      if (distance < 0) continue;
      ++all;
      std::vector<RayHit> hits;
      Run::Get<Physics>().CastAll(look, hits, {.farthest = distance - kTouching});
      hidden += std::ranges::any_of(hits, [&](const RayHit& hit) {
        const Object& other = *hit.collider->object;
        // Neither the thing itself nor bodies without a model count as cover, and fields and their
        // plants don't either.
        if (&other == &thing || !other.Get<ModelView>() || other.Get<Soil>() || other.Get<Plant>())
          return false;
        // The collider has only picked a candidate. What counts is whether the shape of the model
        // is met, clearly before the thing.
        const float before = MeetShape(other, look);
        return before >= 0 && before < distance - kTouching;
      });
    }
  EXPECT_GT(all, 0);
  // The maximum avoids a division by zero when no ray has met the thing. The line above has
  // reported that already.
  return float(hidden) / float(std::max(all, 1));
}

class VillageTest : public testing::Test, protected Farm {
 protected:
  VillageTest() : Farm(Level{30}) {}
};

TEST_F(VillageTest, EachBuildingIsProposedWhereAllOfItIsSeen) {
  ASSERT_TRUE(test.PlayToHome());
  auto& camera = Run::Get<CameraPerspective>();
  int proposed = 0;
  for (const float yaw : {0.f, 90.f, 200.f}) {
    CameraPerspective::Pose pose = camera.GetPose();
    pose.yaw += yaw;
    for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
      if (building.buildConfig.empty() || BuildDataManager::IsTypeIsRoad(building.id)) continue;
      // Set again for each building, as the camera was moved to the one before it.
      pose.center = Vec3(0);  // in the village, not at its fields
      camera.SetPose(pose);
      test.Frame();
      const Vec3 place = Run::Get<Placement>().GetBuildInitPos(building.id, {});
      Construction* built = Construction::CreateBuildMode(building.id, place);
      if (!built) continue;
      camera.FocusCameraOnGameObject(built->object->Position(), {.seconds = 0});
      test.Frame();
      // Of 144 rays that all meet the building 4 may be stopped, which is 0.028. Five would be
      // 0.035 and too many.
      EXPECT_LT(ShareBehindOthers(*built->object), 0.03f) << building.name << ", seen from " << yaw;
      // Gone before the next proposal, so that it neither takes up room nor hides anything.
      built->object->DestroyNow();
      ++proposed;
    }
  }
  EXPECT_GT(proposed, 100);
}

}  // namespace
}  // namespace game
