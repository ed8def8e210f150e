// "user_base_config": the player's levels, the tutorial's steps and hints for those who don't know what to
// do.
#pragma once
#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ConfigRows.h"

namespace game {

struct LevelConfData {
  int level = 0;
  int exp = 0;  // of all levels so far, at which this one is reached
  std::vector<int> unlockBuilds, unlockItems;
  std::vector<ItemConf> rewards;
  FIELDS(level, exp, unlockBuilds, unlockItems, rewards)
};
struct GrowConfig {
  std::vector<LevelConfData> levelConfig;
  FIELDS(levelConfig)
};

struct GuideData {
  int id = 0;
  std::string name;
  int nextId = 0;
  int isAuto = 0;  // 1: starts by itself
  std::vector<ItemConf> resource;
  int isMustPlay = 0;
  int level = 0;     // the player's, from which it may play
  std::string path;  // of its script
  FIELDS(id, name, nextId, isAuto, resource, isMustPlay, level, path)
};

struct SoftGuideData {
  int level = 0;
  std::string key;  // text
  SoftGuideType confType = SoftGuideType::Build;
  int itemId = 0;
  int appearRate = 0;
  // Idle seconds. Those of a level's first hint count for all of them; below 1 there are no hints.
  int changeTime = 0, appearTime = 0, addTime = 0;
  FIELDS(level, key, confType, itemId, appearRate, changeTime, appearTime, addTime)
};

struct UserBaseConfig {
  GrowConfig growConfig;
  std::vector<GuideData> guideList;
  std::vector<SoftGuideData> softGuideConfig;
  FIELDS(growConfig, guideList, softGuideConfig)

  void Init() {
    if (growConfig.levelConfig.empty()) throw std::runtime_error("there are no levels");
    levels_.Build(growConfig.levelConfig, &LevelConfData::level, RowIndex<LevelConfData>::Twice::FirstCounts);
  }
  // Null when there is no such level.
  const LevelConfData* GetOrDefault(int level) const { return levels_.Find(level); }

 private:
  RowIndex<LevelConfData> levels_;
};

}  // namespace game
