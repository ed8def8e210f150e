// What the configuration has of the expedition's islands. Without an island's id, all of it is about the one
// that the player is on. What isn't there is null, or an empty list.
#pragma once
#include <vector>

#include "engine/core/Phrase.h"
#include "game/config/records/ActivityLandConfig.h"

namespace game {

// A place of an island, and what stands there.
struct IslandPlace {
  const IslandLayoutConfData* layout;
  const IslandGoodsData* goods;
};

struct IslandConfig {
  static const IslandConfData* GetIsland(int islandId);

  // --- What stands somewhere: by its own number, or by that of the place ---
  static const IslandGoodsData* TryGetIslandGoods(int goodId);
  static const IslandGoodsData* TryGetIslandGoodsById(int islandId, int id);
  static const IslandGoodsData* TryGetIslandGoodsById(int id);
  static const std::vector<ItemConf>& TryGetIslandRewardsById(int id);
  static Phrase NameOf(const IslandGoodsData& goods);
  static std::string PictureOf(const IslandGoodsData& goods);
  // Common for what isn't there.
  static IslandGoodsType TryGetIslandGoodTypeById(int id);
  static IslandGoodsType TryGetIslandGoodType(int goodId);

  // --- Places, in the order of the configuration. Those where nothing is known to stand are left out ---
  static const IslandLayoutConfData* TryGetIslandLayoutConf(int islandId, int id);
  static const IslandLayoutConfData* TryGetIslandLayoutConf(int id);
  static std::vector<IslandPlace> TryGetAllIslandLayoutConf(int islandId);
  static std::vector<IslandPlace> TryGetAllIslandLayoutConf(const std::vector<int>& areaIds);
  static std::vector<IslandPlace> TryGetAllIslandLayoutConfByIds(const std::vector<int>& ids);

  // --- Areas ---
  static const std::vector<IsLandAreaConfData>& TryGetIslandAreaConf();
  static const IsLandAreaConfData* TryGetIslandAreaData(int areaId);
  // The areas that the places of an area open, each once.
  static std::vector<int> GetAreasUnlockedFrom(int areaId);

  // --- Ground ---
  // What the thing at that place covers: all of its cells while it stands there, else one.
  static std::vector<IVec3> GetGirdPosListById(int id);
  // The cells that touch those from outside, each once. Corners don't touch.
  static std::vector<IVec3> GetSurroundingTiles(const std::vector<IVec3>& cells);
};

}  // namespace game
