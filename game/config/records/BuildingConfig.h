// "building_config": everything that can stand on the island.
#pragma once
#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ConfigRows.h"

namespace game {

struct UnlockCondition {
  int condType = 0;  // 1: so many of an item, or that level or population; 2: so many workers
  int id = 0;        // 1: the item; 2: the workers' level * 100 + their type
  int num = 0;
  FIELDS(condType, id, num)
};
// A condition of type 2, taken apart.
struct NpcBuildingCondition {
  explicit NpcBuildingCondition(const UnlockCondition& condition)
      : npcType(condition.id % 100), npcLevel(condition.id / 100), npcNum(condition.num) {}
  int npcType, npcLevel, npcNum;
};

// One copy of a building: each further one may cost more.
struct BuildConfig {
  int cnt = 0;           // 1 for the first
  int buildTime = 0;     // seconds
  std::string buildPos;  // a good place for it, or empty
  std::vector<UnlockCondition> unlockCondition;
  std::vector<ItemConf> costBeforeList;  // to begin
  std::vector<ItemConf> costAfterList;   // to finish
  std::vector<ItemConf> rewardList;
  FIELDS(cnt, buildTime, buildPos, unlockCondition, costBeforeList, costAfterList, rewardList)
};

struct BuildingConfData {
  int id = 0;
  std::string name;  // the text key of its name, and what its icon is called
  engine::Vec3 bounds{0};
  BuildingType buildingType = BuildingType::Tenement;
  std::vector<int> productIdList;
  std::vector<BuildConfig> buildConfig;
  BuildOpenType isShow = BuildOpenType::Close;  // Open: the build store offers it
  int64_t startTime = 0, endTime = 0;           // when it can be bought, in Unix seconds
  int count = 0;
  GarnishType garnishType = GarnishType::All;  // the build store's tab
  FIELDS(id, name, bounds, buildingType, productIdList, buildConfig, isShow, startTime, endTime, count,
         garnishType)

  // The first copy's when that copy has none of its own; null when there is none at all.
  const BuildConfig* Copy(int number) const {
    const BuildConfig* own = FindRow(buildConfig, &BuildConfig::cnt, number);
    return own || buildConfig.empty() ? own : &buildConfig.front();
  }
};

struct CollectReward {
  int prob = 0;
  std::vector<ItemConf> rewards;
  FIELDS(prob, rewards)
};
struct ResourceBuilding {
  int buildingId = 0;
  std::vector<CollectReward> collectRewards;  // the first reward of the first is the bubble's picture
  FIELDS(buildingId, collectRewards)
};
struct DecorationScore {
  int themeType = 0;  // 0: none
  int scores = 0;
  FIELDS(themeType, scores)
};
struct BuildingDetail {
  std::vector<BuildingConfData> detailList;
  std::vector<ResourceBuilding> resourceBuildings;             // what collecting yields
  std::unordered_map<int, DecorationScore> decorationExtInfo;  // by building
  FIELDS(detailList, resourceBuildings, decorationExtInfo)
};

struct MapResource {
  std::vector<int> dailyNumRange;
  FIELDS(dailyNumRange)
};
struct MapInfo {
  std::map<std::string, int> invalidGridList;
  FIELDS(invalidGridList)
};
struct BuildingBaseConfig {
  MapResource mapResource;
  MapInfo mapInfo;
  FIELDS(mapResource, mapInfo)
};

struct BuildingConfig {
  BuildingDetail buildingDetailV2;
  BuildingBaseConfig baseConfig;
  FIELDS(buildingDetailV2, baseConfig)

  void Init();
  // Null when there is no such building.
  const BuildingConfData* GetOrDefault(int unitId) const { return buildings_.Find(unitId); }

 private:
  RowIndex<BuildingConfData> buildings_;
};

}  // namespace game
