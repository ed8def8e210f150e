// The player's level: experience within it, and what each level unlocks.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct LevelConfData;

struct LevelInfo {
  static const std::vector<LevelConfData>& GetLevelDataList();
  static int GetMaxLevel();
  static bool IsHighest();  // the player's
  // Within a level: how much there is, and how much the level takes. At the highest level, of all levels
  // together.
  struct Progress {
    int exp = 0, needed = 0;
  };
  static Progress GetExpProgress(int level, int exp);
  static std::string GetExpProgressStr();  // the player's: "80/150"
  // For a bar, which is full at the highest level.
  static float BarValue(int level, int exp);
  static Phrase BarText(int level, int exp);

  static const std::vector<int>& GetLevelBuildUnlockList(int level);
  static const std::vector<int>& GetLevelUnlockItemList(int level);
  // What the player is given when they reach it.
  static std::vector<ItemConf> GetRewards(int level);
  // Every building that the player's level has unlocked, in the order of the levels.
  static std::vector<int> GetUnLockAllBuild();

  // An item that no level unlocks stays locked.
  static bool IsUnLock(int itemId);
  static int GetItemUnLockLevelById(int itemId);  // 0 when no level does
  // Of an item or a building: the last level that lists it; 99 when none does.
  static int GetUnlockLevelNum(int unitId);
  // Of a building alone; 0 when no level lists it.
  static int GetUnlockLevelBuildNum(int unitId);
};

}  // namespace game
