/*
 * Looks up islands, their places, goods and areas in the configuration, and works out which ground
 * a thing covers. The versions without an island's id ask IslandModule for the present one, so
 * their answers change when the player moves to another island. Lists of places all come from one
 * filter, which pairs each place with its goods. Cells are the exception to pure configuration:
 * they also depend on what is standing there now.
 */
#include "game/minigames/hub/island/IslandConfig.h"

#include "engine/core/Lookup.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/GridUtil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

const ActivityLandConfig& Islands() { return *GameManager::ConfigModule().newConfigTable.activityLandConfig; }
int Here() { return GameManager::IslandModule().GetCurrentIslandId(); }

// Walks the layout in its order and keeps what `fits` accepts. The pairs point into the
// configuration, so they cost little but mustn't outlive it.
template <class Fits>
std::vector<IslandPlace> PlacesOf(int islandId, Fits fits) {
  std::vector<IslandPlace> places;
  const IslandConfData* island = IslandConfig::GetIsland(islandId);
  if (!island) return places;
  for (const IslandLayoutConfData& place : island->layout) {
    // The goods are looked up only for a place that fits, and a place whose goods are unknown is
    // dropped, so `goods` is never null in the result.
    const IslandGoodsData* goods = fits(place) ? IslandConfig::TryGetIslandGoods(place.goodId) : nullptr;
    if (goods) places.push_back({&place, goods});
  }
  return places;
}

}  // namespace

const IslandConfData* IslandConfig::GetIsland(int islandId) {
  return FindValue(Islands().islandInfo, islandId);
}

const IslandGoodsData* IslandConfig::TryGetIslandGoods(int goodId) {
  return FindRow(Islands().islandGoods, &IslandGoodsData::goodId, goodId);
}

Phrase IslandConfig::NameOf(const IslandGoodsData& goods) {
  // Goods without a key of their own go by the name of their building.
  return goods.key.empty() ? ItemInfo::GetNameByUnitId(goods.buildingId) : LanguageHelper::Text(goods.key);
}

std::string IslandConfig::PictureOf(const IslandGoodsData& goods) {
  // A building number of 0, or one without a picture, falls back on the key.
  const bool isBuilding = goods.buildingId != 0 && ItemArt::IsExistSprite(goods.buildingId);
  return isBuilding ? ItemArt::GetItemSprite(goods.buildingId) : goods.key;
}

const IslandGoodsData* IslandConfig::TryGetIslandGoodsById(int islandId, int id) {
  const IslandLayoutConfData* place = TryGetIslandLayoutConf(islandId, id);
  // Goes from the place to its goods in two steps; either may be missing, and both cases end in
  // null.
  return place ? TryGetIslandGoods(place->goodId) : nullptr;
}

const IslandGoodsData* IslandConfig::TryGetIslandGoodsById(int id) {
  return TryGetIslandGoodsById(Here(), id);
}

const std::vector<ItemConf>& IslandConfig::TryGetIslandRewardsById(int id) {
  static const std::vector<ItemConf> none;
  const IslandGoodsData* goods = TryGetIslandGoodsById(id);
  return goods ? goods->rewards : none;
}

IslandGoodsType IslandConfig::TryGetIslandGoodTypeById(int id) {
  const IslandGoodsData* goods = TryGetIslandGoodsById(id);
  // Common also stands for an unknown place, so a caller who must tell the two apart has to ask
  // for the goods instead.
  return goods ? goods->type : IslandGoodsType::Common;
}

IslandGoodsType IslandConfig::TryGetIslandGoodType(int goodId) {
  const IslandGoodsData* goods = TryGetIslandGoods(goodId);
  return goods ? goods->type : IslandGoodsType::Common;
}

const IslandLayoutConfData* IslandConfig::TryGetIslandLayoutConf(int islandId, int id) {
  const IslandConfData* island = GetIsland(islandId);
  return island ? island->layoutDic.Find(id) : nullptr;
}

const IslandLayoutConfData* IslandConfig::TryGetIslandLayoutConf(int id) {
  return TryGetIslandLayoutConf(Here(), id);
}

std::vector<IslandPlace> IslandConfig::TryGetAllIslandLayoutConf(int islandId) {
  return PlacesOf(islandId, [](const IslandLayoutConfData&) { return true; });
}

std::vector<IslandPlace> IslandConfig::TryGetAllIslandLayoutConf(const std::vector<int>& areaIds) {
  // An empty list of areas fits no place, so it yields nothing rather than the whole island.
  return PlacesOf(Here(), [&](const IslandLayoutConfData& place) {
    return std::ranges::count(areaIds, place.areaId) > 0;
  });
}

std::vector<IslandPlace> IslandConfig::TryGetAllIslandLayoutConfByIds(const std::vector<int>& ids) {
  return PlacesOf(Here(),
                  [&](const IslandLayoutConfData& place) { return std::ranges::count(ids, place.id) > 0; });
}

const std::vector<IsLandAreaConfData>& IslandConfig::TryGetIslandAreaConf() {
  static const std::vector<IsLandAreaConfData> none;
  const IslandConfData* island = GetIsland(Here());
  return island ? island->areas : none;
}

const IsLandAreaConfData* IslandConfig::TryGetIslandAreaData(int areaId) {
  const IslandConfData* island = GetIsland(Here());
  return island ? island->areaDic.Find(areaId) : nullptr;
}

std::vector<int> IslandConfig::GetAreasUnlockedFrom(int areaId) {
  std::vector<int> opened;
  const IslandConfData* island = GetIsland(Here());
  if (!island) return opened;
  for (const IslandLayoutConfData& place : island->layout) {
    // An unlockArea of 0 opens nothing. Several places may open the same area, hence the check for
    // duplicates: places that open 4, 0, 4 and 5 give 4 and 5.
    if (place.areaId == areaId && place.unlockArea != 0 && std::ranges::count(opened, place.unlockArea) == 0)
      opened.push_back(place.unlockArea);
  }
  return opened;
}

std::vector<IVec3> IslandConfig::GetGirdPosListById(int id) {
  const IslandLayoutConfData* place = TryGetIslandLayoutConf(id);
  // The position has to have all three numbers, as the first and the last are read below.
  if (!place || place->pos.size() != 3 || !TryGetIslandGoods(place->goodId)) return {};
  const IslandConstruction* there = GameManager::IslandModule().islandVModel.GetConstruction(id);
  // Only a standing thing knows its size, which comes from its model or building; without one a
  // single cell is assumed. The height is set to 0, since cells lie on the ground.
  const CellRect covered =
      GridUtil::GetCells({place->pos[0], 0, place->pos[2]}, there ? there->size : IVec3(1, 0, 1));
  std::vector<IVec3> cells;
  for (const IVec3 cell : covered) cells.push_back(cell);
  return cells;
}

std::vector<IVec3> IslandConfig::GetSurroundingTiles(const std::vector<IVec3>& cells) {
  std::vector<IVec3> around;
  for (const IVec3 cell : cells) {
    for (const IVec3 step : {IVec3(0, 0, 1), IVec3(0, 0, -1), IVec3(-1, 0, 0), IVec3(1, 0, 0)}) {
      const IVec3 next = cell + step;
      // Neither a cell of the thing itself nor one found before is added. A single cell has 4
      // around it, and two side by side have 6 rather than 8.
      if (std::ranges::count(cells, next) == 0 && std::ranges::count(around, next) == 0)
        around.push_back(next);
    }
  }
  return around;
}

}  // namespace game
