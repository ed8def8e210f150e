// "npc_config": the island's workers, their levels, skills, stamina and skins.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct UpgradeCost {
  int level = 0;  // the one that is reached
  std::vector<int> reqBuildings;
  std::vector<ItemConf> costs;
  FIELDS(level, reqBuildings, costs)
};
struct NpcUpgradeConfig {
  std::vector<UpgradeCost> upgradeCost;
  FIELDS(upgradeCost)
};

struct LevelStage {
  int level = 0;  // of stamina
  int capacity = 0;
  int recoverTime = 0;  // seconds for one point
  int useDuration = 0;  // seconds of work for one point
  FIELDS(level, capacity, recoverTime, useDuration)
};
struct EnergyConfig {
  int workMinEnergy = 0;
  std::vector<LevelStage> levelStages;
  FIELDS(workMinEnergy, levelStages)
};

struct SkillUpgrade {
  int level = 0;
  std::vector<ItemConf> costs;
  FIELDS(level, costs)
};
struct SkillUpgradeCost {
  int skillId = 0;
  std::vector<SkillUpgrade> upgradeCost;
  FIELDS(skillId, upgradeCost)
};

struct LevelConfig {
  int level = 0;
  int productAccel = 0;
  std::vector<int> unlockProduct;  // added to those of lower levels
  int unlockLevel = 0;             // the player's; at level 1, the one from which the worker is there
  FIELDS(level, productAccel, unlockProduct, unlockLevel)
};
struct LevelStageSkill {
  int level = 0;
  int value = 0;
  int unlockLevel = 0;   // the worker's
  int targetUnitId = 0;  // the building that the skill acts on
  FIELDS(level, value, unlockLevel, targetUnitId)
};
struct NpcDetailInner {
  struct SkillInfo {
    int skillId = 0;  // 1: shorter production; 2: more power
    int skillType = 0;
    std::vector<LevelStageSkill> levelStages;
    FIELDS(skillId, skillType, levelStages)
  };
  std::vector<LevelConfig> levelConfig;
  std::vector<SkillInfo> skillInfos;
  FIELDS(levelConfig, skillInfos)
};
struct NpcDetail {
  int id = 0;
  std::string desc;
  NpcDetailInner detail;
  int npcType = 0;  // the career
  FIELDS(id, desc, detail, npcType)
};

struct NpcStealInfo {
  int stealFailStamina = 0;  // lost by a theft that fails
  FIELDS(stealFailStamina)
};
struct NpcAction {
  NpcStealInfo npcStealInfo;
  FIELDS(npcStealInfo)
};

enum class NpcFashionType { None, Hat, Eyeglass, Clothes, Bag };
enum class NpcRarityType { White = 1, Green, Purple, Gold };
struct NpcFashionsData {
  int id = 0;
  int npcId = 0;
  NpcFashionType typeId = NpcFashionType::None;
  std::string name;  // text key; with "_des" behind it, that of the description
  std::string path;  // of the model
  NpcRarityType rarity = NpcRarityType::White;
  std::vector<ItemConf> price;
  int startTime = 0, endTime = 0;  // of its sale, in Unix seconds; both 0: always
  FIELDS(id, npcId, typeId, name, path, rarity, price, startTime, endTime)
};
struct NpcFashion {
  std::vector<NpcFashionsData> fashionList;
  FIELDS(fashionList)
};

struct NpcConfig {
  struct BaseConfig {
    std::map<int, NpcUpgradeConfig> npcUpgradeConfig;  // by career
    EnergyConfig energyConfig;
    std::vector<SkillUpgradeCost> skillUpgradeCost;
    FIELDS(npcUpgradeConfig, energyConfig, skillUpgradeCost)
  };
  struct NpcInfo {
    std::vector<NpcDetail> npcDetail;
    FIELDS(npcDetail)
  };
  BaseConfig baseConfig;
  NpcInfo npcInfo;
  NpcAction npcAction;
  NpcFashion npcFashion;
  FIELDS(baseConfig, npcInfo, npcAction, npcFashion)
  void Init() {}
};

}  // namespace game
