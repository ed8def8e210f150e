// Whether there is room for all that stands on the islands: the player's, and that of the expedition.
#include <set>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelLibrary.h"
#include "game/art/icons/Icons.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/IslandPlaces.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"

namespace server {
namespace {

using namespace engine;
using namespace game;

using Spot = std::pair<int, int>;  // a cell's x and z

// The cells that a building covers. One of an even size reaches further towards the smaller numbers.
std::vector<Spot> Cells(IVec3 anchor, Vec3 size, int dir) {
  // An odd turn swaps the sides: 2 by 3 cells become 3 by 2.
  const int x = int(dir % 2 ? size.z : size.x), z = int(dir % 2 ? size.x : size.z);
  std::vector<Spot> cells;
  // The halves are whole numbers: at x 50 a side of 3 covers 49 to 51, and a side of 4 covers 48
  // to 51.
  for (int i = 0; i < x; ++i)
    for (int j = 0; j < z; ++j) cells.emplace_back(anchor.x - x / 2 + i, anchor.z - z / 2 + j);
  return cells;
}

// The land that the player has from the beginning.
bool IsHomeLand(Spot cell) {
  // Both ends belong to it, which makes 44 by 42 cells.
  return cell.first >= 30 && cell.first <= 73 && cell.second >= 41 && cell.second <= 82;
}
bool IsFirm(Spot cell) { return places::IsFirmGround({cell.first, 0, cell.second}); }

// Things claim their cells one after another in a shared map, so the order of the claims decides
// which of two is reported as being in the way. Each test starts with an empty map.
struct LandTest : testing::Test {
  void Take(const std::string& name, const std::vector<Spot>& cells) {
    for (const Spot& cell : cells) {
      // A cell that is taken keeps its first name, so the message can tell both. The rest of the
      // cells are still checked.
      EXPECT_TRUE(taken_.emplace(cell, name).second)
          << name << " on " << taken_[cell] << " at " << cell.first << "," << cell.second;
      EXPECT_TRUE(IsHomeLand(cell)) << name;
      // The harbour may reach into the water, but must keep within the land's borders like the
      // rest.
      EXPECT_TRUE(IsFirm(cell) || name == "harbor") << name;
    }
  }
  // It follows the same rules as a building of one cell: free, on the home land and firm.
  void KeepClear(IVec3 cell) { Take("a fixed place", {{cell.x, cell.z}}); }

  // Gives null if no goods have the place's goodId.
  const IslandGoodsData* GoodsAt(const IslandLayoutConfData& place) {
    return FindRow(content_.islands.islandGoods, &IslandGoodsData::goodId, place.goodId);
  }

  engine::Run run_;
  Content content_;
  std::map<Spot, std::string> taken_;
};

TEST_F(LandTest, TheIslandHasRoomForWhatStandsThere) {
  for (const StartUnit& unit : content_.startUnits) {
    const BuildingConfData& building = *content_.buildings.GetOrDefault(unit.unit);
    Take(building.name, Cells(ParseCell(unit.cell), building.bounds, unit.dir));
  }
  // A fenced region claims its whole area here; what stands inside is left to the next test.
  for (const auto& region : content_.layout.lockRegionConfig.detailList)
    Take("region", Cells(region.Pos(), Vec3(region.Size()), 0));
  for (const IVec3 cell : places::kTaskWorkerSpots) KeepClear(cell);
  // These are points in the world, not cells, and have to be converted first.
  for (const Vec3 spot : places::kGiftSpots) KeepClear(GridUtil::GetCellIndexFromWorldPosition(spot));
  // Roads are checked against what is taken but claim nothing themselves. This has to come before
  // the visitors take their cells, or one waiting on a road would count as an obstacle.
  for (const StartRoad& road : content_.startRoads)
    for (const IVec3 cell : CellRect{ParseCell(road.from), ParseCell(road.to)})
      EXPECT_FALSE(taken_.contains({cell.x, cell.z})) << "a road under " << (taken_[{cell.x, cell.z}]);
  std::vector<IVec3> waiting;  // visitors, who may do so on a road
  // The places are JSON text within the settings, and an empty message means that it could be
  // read.
  ASSERT_EQ(FromJson(GameSettings().clientexcfg().at("npcTaskPos"), waiting, "npcTaskPos"), "");
  // With an empty list the loop below would pass without checking anything.
  ASSERT_FALSE(waiting.empty());
  for (const IVec3 cell : waiting) KeepClear(cell);
}

TEST_F(LandTest, FencedOffAreasHoldWhatIsInThem) {
  for (const auto& region : content_.layout.lockRegionConfig.detailList) {
    const auto cells = Cells(region.Pos(), Vec3(region.Size()), 0);
    // Each unit takes its cells out of this set. Erasing gives 0 both for a cell outside the
    // region and for one that another unit has had, so one check finds both.
    std::set<Spot> free(cells.begin(), cells.end());
    for (const auto& unit : region.detail.unitList)
      for (const Spot& cell :
           Cells(unit.Pos(), content_.buildings.GetOrDefault(unit.unitId)->bounds, unit.dir))
        EXPECT_EQ(free.erase(cell), 1u) << "region " << region.regionId << " holds " << unit.unitId;
  }
}

TEST_F(LandTest, NewLandLiesBesideTheOld) {
  std::set<Spot> land;
  for (const UnlockedPlotData& plot : content_.layout.mapConfig.unlockedPlotDatas)
    for (const Spot& cell : Cells(ParseCell(plot.pos), Vec3(3, 0, 3), 0)) {
      // Fails if two plots share a cell.
      EXPECT_TRUE(land.insert(cell).second) << "plot " << plot.id;
      EXPECT_TRUE(IsFirm(cell)) << "plot " << plot.id;
      EXPECT_FALSE(IsHomeLand(cell)) << plot.id;
    }
}

TEST_F(LandTest, ThingsHaveAShapeThatFitsTheirCells) {
  const std::vector<std::string> names = ModelNames();
  const std::set<std::string> models(names.begin(), names.end());
  for (const BuildingConfData& building : content_.buildings.buildingDetailV2.detailList) {
    // Ends the test at once, since the shape of a missing model can't be measured below.
    ASSERT_TRUE(models.contains(building.name)) << building.name;
    // Leaves may reach over the border, walls may not.
    const float over = IsOneOf(Plants(), building.name) ? 1.6f : 0.1f;
    // The whole model is measured in its own coordinates, with the anchor at zero.
    const Bounds shape = ModelLibrary::Shape(building.name).Whole().GetBounds();
    const Vec3 half = building.bounds * (UnitsPerCell / 2) + over;
    // What counts is the furthest reach from the middle: a shape from -1 to 2 needs a half of 2,
    // though it is 3 wide. The height is multiplied by 0 and so doesn't matter.
    EXPECT_TRUE(glm::all(glm::lessThanEqual(glm::max(-shape.min, shape.max) * Vec3(1, 0, 1), half)))
        << building.name << " needs more than " << building.bounds.x << " by " << building.bounds.z;
  }
  // Must exist before the icons are drawn to catch what is logged about them. An icon is drawn
  // just for an item without a model.
  LogCapture log;
  for (const auto* list :
       {&content_.items.productConfig, &content_.items.actIsland, &content_.items.gameplayProps})
    for (const ItemConfData& item : list->detailList)
      EXPECT_TRUE(models.contains(item.name) || !DrawIcon(item.name).image.pixels.empty()) << item.name;
  EXPECT_FALSE(log.Has("no icon"));
}

// --- The expedition ---

TEST_F(LandTest, TheExpeditionLeadsThroughAllAreas) {
  for (const auto& [number, island] : content_.islands.islandInfo) {
    // Area 0 is open from the start.
    std::set<int> opened{0};
    // The order of the list matters: a place may lie only in an area that an earlier one has
    // opened.
    for (const IslandLayoutConfData& place : island.layout) {
      SCOPED_TRACE(place.id);
      EXPECT_TRUE(opened.contains(place.areaId)) << "its area opens earlier";
      // 0 opens nothing. An area opened by two places fails here.
      if (place.unlockArea) EXPECT_TRUE(opened.insert(place.unlockArea).second);
      for (const int before : place.beforeIds) {
        const IslandLayoutConfData& first = *island.layoutDic.Find(before);
        EXPECT_EQ(first.areaId, place.areaId) << "what comes first is at hand";
        // A time of 0 is asked of everything that another place waits for.
        EXPECT_EQ(GoodsAt(first)->time, 0) << "and doesn't grow again";
      }
    }
    // Area 0 counts on both sides, so a smaller number means that some area can't be reached.
    EXPECT_EQ(opened.size(), island.areas.size());
    EXPECT_GE(island.layout.size(), 150u);
  }
}

TEST_F(LandTest, OnTheExpeditionNothingStandsInTheWay) {
  for (const auto& [number, island] : content_.islands.islandInfo) {
    // Begun anew for each island, as their cells have nothing to do with each other.
    std::set<Spot> covered;
    for (const IslandLayoutConfData& place : island.layout) {
      SCOPED_TRACE(place.id);
      const IslandGoodsData* goods = GoodsAt(place);
      ASSERT_TRUE(goods);
      const BuildingConfData* building = content_.buildings.GetOrDefault(goods->buildingId);
      // Goods are shown either as a building or by a model named after their key; the size is then
      // taken from the same one.
      ASSERT_TRUE(building || HasModel(goods->key)) << goods->key;
      const IVec2 size = CellsOf(building ? building->name : goods->key);
      const IsLandAreaConfData& area = *island.areaDic.Find(place.areaId);
      // An area of 9 cells gives a half of 4, so it reaches 4 cells to either side of the middle.
      const IVec3 middle = ParseCell(area.pos), half = ParseCell(area.size) / 2;
      for (const IVec3 cell : GridUtil::GetCells({place.pos[0], 0, place.pos[2]}, {size.x, 0, size.y})) {
        EXPECT_TRUE(covered.emplace(cell.x, cell.z).second) << "something else stands there";
        // These two may lie outside their area, but still not on top of anything else.
        const bool isAtSea = goods->key == "old_pier" || goods->key == "shipwreck";
        EXPECT_TRUE(isAtSea ||
                    (std::abs(cell.x - middle.x) <= half.x && std::abs(cell.z - middle.z) <= half.z));
      }
    }
  }
}

TEST_F(LandTest, WhatTheExpeditionAsksForAndTellsIsThere) {
  std::set<std::string> texts;
  for (const Text& text : content_.texts) texts.insert(text.key);
  std::set<int> talks;
  for (const IslandConversationData& line : content_.islands.isLandConversation) {
    EXPECT_TRUE(texts.contains(line.key)) << line.key;
    // Several lines may belong to one talk, so the set keeps its number once.
    talks.insert(line.conversationId);
  }
  for (const auto& [number, island] : content_.islands.islandInfo) {
    for (const IslandLayoutConfData& place : island.layout) {
      const IslandGoodsData& goods = *GoodsAt(place);
      // Goods without a key go by the name of their building.
      EXPECT_TRUE(texts.contains(goods.key.empty() ? content_.buildings.GetOrDefault(goods.buildingId)->name
                                                   : goods.key))
          << place.id;
      // 0 stands for a place without a talk.
      EXPECT_TRUE(place.conversationId == 0 || talks.contains(place.conversationId)) << place.id;
    }
    for (const IsLandTaskConfData& task : island.tasks) {
      EXPECT_TRUE(texts.contains(task.taskTitle) && texts.contains(task.taskDesc)) << task.taskId;
      // A task asks for exactly one thing: items to obtain or a place to unlock. With both, the
      // two sides are false; with neither, both are true; either way they are equal and the check
      // fails.
      EXPECT_NE(task.obtainItem.empty(), task.unlockItem == 0) << task.taskId;
      // The place to unlock must be on the same island as the task.
      EXPECT_TRUE(task.unlockItem == 0 || island.layoutDic.Find(task.unlockItem)) << task.taskId;
    }
  }
}

}  // namespace
}  // namespace server
