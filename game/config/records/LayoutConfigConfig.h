// "layout_config": the locked regions of the home map and the plots that extend it.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct UnlockedPlotData {
  int id = 0;
  std::string pos;  // see ParseCell
  FIELDS(id, pos)
};
// The n-th extension of the map.
struct UnlockedPlotCostData {
  int index = 0;  // n
  int peopleCost = 0;
  std::vector<ItemConf> costList;
  int unlockTime = 0;
  std::vector<ItemConf> rewardList;
  FIELDS(index, peopleCost, costList, unlockTime, rewardList)
};
struct MapConfig {
  std::vector<std::pair<int, std::string>> mapPos;  // cells of the plots
  std::vector<UnlockedPlotData> unlockedPlotDatas;  // the same as rows, after Init
  std::vector<UnlockedPlotCostData> unlockConfigs;
  FIELDS(mapPos, unlockedPlotDatas, unlockConfigs)
  void Init();
};

struct LayoutConfigConfig {
  struct UnitData {
    int unitId = 0;
    std::string pos;
    int dir = 0;  // quarter turns
    engine::IVec3 Pos() const { return ParseCell(pos); }
    FIELDS(unitId, pos, dir)
  };
  struct Detail {
    std::vector<UnitData> unitList;
    FIELDS(unitList)
  };
  // A region that is locked at first.
  struct DetailList {
    int regionId = 0;
    int cvc = 0;
    std::string pos, size;             // its corner, and how many cells it takes
    int costTime = 0;                  // seconds, before buffs
    std::vector<ItemConf> conditions;  // 103: the player's level
    std::vector<ItemConf> costs;
    Detail detail;  // what stands there already
    engine::IVec3 Pos() const { return ParseCell(pos); }
    engine::IVec3 Size() const { return ParseCell(size); }
    FIELDS(regionId, cvc, pos, size, costTime, conditions, costs, detail)
  };
  using LockRegionConfig = Details<DetailList>;

  LockRegionConfig lockRegionConfig;
  MapConfig mapConfig;
  FIELDS(lockRegionConfig, mapConfig)

  void Init() { mapConfig.Init(); }
  // Null when there is no such region.
  const DetailList* GetAreaConfig(int areaId) const {
    return FindRow(lockRegionConfig.detailList, &DetailList::regionId, areaId);
  }
};

}  // namespace game
