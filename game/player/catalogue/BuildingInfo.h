// The building catalogue, for this player: what buildings are, and what each further copy costs, needs and
// gives. Copies are numbered from 1; one beyond the catalogue's last is like the first.
#pragma once
#include <string>
#include <vector>

#include "game/config/records/BuildingConfig.h"

namespace game {

struct BuildingInfo {
  // Null for a building that isn't in the catalogue.
  static const BuildingConfData* GetBuildConfById(int unitId);
  static const std::vector<BuildingConfData>& GetAllBuildConf();
  static std::vector<const BuildingConfData*> GetBuildsOfType(BuildingType type);
  static std::string GetBuildNameById(int unitId);              // the text key
  static engine::IVec3 GetBuildBoundsById(int unitId);          // its cells
  static int GetBuildCountById(int unitId);                     // how many copies there may be
  static const std::vector<int>& GetProductIdList(int unitId);  // what it makes
  // The building that makes the item, or 0.
  static int GetBuildIdByItemId(int itemId);
  // The item that stands for all buildings of its type, and the building that does.
  static int GetBuildTypeIdByUnitId(int unitId);
  static int GetBuildTypeToUnitId(BuildingType type);

  // --- One copy ---
  static const std::vector<ItemConf>& GetBuildCostById(int unitId, int number);
  // The same for a price tag, which is never empty: what is free costs 0 coins.
  static std::vector<ItemConf> GetBuildCostCoinNum(int unitId, int number);
  // What is paid when the building is finished.
  static const std::vector<ItemConf>& GetBuildCostAfterById(int unitId, int number);
  static const std::vector<ItemConf>& GetBuildRewardById(int unitId, int number);
  static const std::vector<UnlockCondition>& GetBuildConditionById(int unitId, int number);
  static std::string GetBuildRecommendedPosition(int unitId, int number);  // a cell, or ""
  // Seconds to build the next copy, or one that isn't the first; of goods, to make them.
  static int GetBuildTimeById(int id, int number = 1);
  static int GetBuildPopulation(int unitId, int number);               // that it brings
  static int GetBuildConditionPopulationById(int unitId, int number);  // that it takes
  // What the player must have reached: a level, so many people.
  static std::vector<ItemConf> GetBuildPopulationLimit(int unitId, int number);
  static std::vector<NpcBuildingCondition> GetNpcBuildingCondition(int unitId, int number);
  static int GetBuildLevelById(int unitId);  // the player's, for the first copy
  // How many copies the level allows; without one, the player's.
  static int GetBuildNumberForLevel(int unitId);
  static int GetBuildNumberForLevel(int unitId, int level);

  // --- May it be built? ---
  // Shows what to do about the first thing that is short.
  static bool IsCoinEnough(int unitId, int number);
  // Whether the player has what it takes to finish the building.
  static bool IsMaterialEnough(int unitId);
  // Whether there are too few people for the next copy. With tipFlag a dialog says so.
  static bool IsTillAndFactoryExceedsNumLimit(int unitId, bool tipFlag);
  // False for a decoration that is only sold at another time.
  static bool CheckGarnishActivityTime(int unitId);
  // Those of which another copy can be built now; the first of them, or 0.
  static std::vector<int> GetCanBuildAllBuildList(const std::vector<int>& unitIds);
  static int GetCanBuildAllBuild(const std::vector<int>& unitIds);
};

}  // namespace game
