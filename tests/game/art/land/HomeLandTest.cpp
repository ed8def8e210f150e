// The ground that is drawn has to agree with the places that the rules name.
#include <gtest/gtest.h>

#include "engine/render/Terrain.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelLibrary.h"
#include "game/art/land/HomeLand.h"
#include "game/map/roads/RoadManager.h"
#include "game/rules/IslandPlaces.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class HomeLandTest : public testing::Test, protected Farm {
 protected:
  void SetUp() override {
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
  }
  // Just x and z count; the height of the place is dropped. The tests read the result as signed:
  // above 0 on that kind of ground, below 0 off it.
  static float Depth(Terrain::Kind kind, Vec3 place) {
    return engine::Run::Get<Stage>().world.terrain->Depth(kind, {place.x, place.z});
  }
  static float Inland(Vec3 place) { return Depth(Terrain::Land, place); }
};

TEST_F(HomeLandTest, HousesStandDryShipsFloatAndTheAnglerReachesTheWater) {
  for (const IVec3 cell : places::kFirstLand) {
    if (places::IsFirmGround(cell))
      EXPECT_GT(Inland(GridUtil::GetCellPositionFromGridCellIndex(cell)), 3) << GridUtil::GetPosStr(cell);
  }
  // The list starts with the site and takes in each present after its check, so each pair is
  // measured once and no present against itself.
  std::vector<Vec3> banks{kFriendsSite};
  for (const Vec3 place : kFriendsPresents) {
    EXPECT_GT(Inland(place), 3);
    for (const Vec3 other : banks) EXPECT_GT(glm::distance(place, other), 5.5f) << "room for each thing";
    banks.push_back(place);
  }

  // Walks from one end to the other in steps of 2% of the way. The ASSERT leaves just this lambda,
  // so a blocked way is reported once and the remaining ones are still checked.
  const auto expectWater = [](Vec3 from, Vec3 to) {
    for (float part = 0; part <= 1; part += 0.02f)
      ASSERT_LT(Inland(glm::mix(from, to, part)), -2) << "from " << from.x << "," << from.z << " at " << part;
  };
  for (const places::Berth& berth : places::kBerths) expectWater(berth.place, berth.offing);
  // The pier joins the beach to deep water.
  EXPECT_GT(Inland(places::kPierFoot), 1);
  EXPECT_LT(Inland(places::kPierHead), -3);
  EXPECT_NEAR(ModelLibrary::Shape("long_pier").Whole().GetBounds().Size().z,
              glm::distance(places::kPierFoot, places::kPierHead), 0.5f);

  // The cast is about 9.2 long, so the checks look 4.1 behind the angler for land, and from 5.5 to
  // about 37 in front of him for water.
  const Vec3 cast(4.9f, 0, -7.8f);
  EXPECT_GT(Inland(places::kAngler - cast * 0.45f), 0.5f);  // the landward end of his pier
  expectWater(places::kAngler + cast * 0.6f, places::kAngler + cast * 4.f);
}

TEST_F(HomeLandTest, GrassGrowsOverAPathThatIsTakenAwayAndOverNoOther) {
  const auto isWorn = [](int x) { return Depth(Terrain::Path, places::At(float(x), 59)) > 0; };
  ASSERT_TRUE(isWorn(50));
  RoadManager& roads = GameManager::RoadManager();
  for (const IVec3 cell : CellRect{{49, 0, 59}, {51, 0, 59}})
    roads.Change(MapType::Floor, {{cell, *roads.floors.Get(cell)}}, {});
  test.Play(0.2);
  EXPECT_FALSE(isWorn(50));
  // The floor went from cells 49 to 51. Cells 48 and 52 touch the gap, so grass that spreads too
  // far would show there first.
  for (const int x : {47, 48, 52, 53}) EXPECT_TRUE(isWorn(x)) << x;
}

}  // namespace
}  // namespace game
