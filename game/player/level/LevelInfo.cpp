/*
 * Answers questions about levels from the config's level table and the player's current state, and
 * keeps nothing itself. GetExpProgress turns total experience into progress within a level, and
 * the bar and text methods build on it. The unlock queries walk the rows in table order, which
 * should rise by level, since GetMaxLevel takes the last row for the highest. A level without a
 * row counts as 0 experience and empty lists.
 */
#include "game/player/level/LevelInfo.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game {

namespace {

const UserBaseConfig& Config() { return *GameManager::ConfigModule().newConfigTable.userBaseConfigData; }
const std::vector<LevelConfData>& Levels() { return Config().growConfig.levelConfig; }

int ExpOf(int level) {
  const LevelConfData* row = Config().GetOrDefault(level);
  return row ? row->exp : 0;
}
const std::vector<int>& OpenedAt(int level, std::vector<int> LevelConfData::*list) {
  // A static list, so that a missing row can still be answered with a reference.
  static const std::vector<int> none;
  const LevelConfData* row = Config().GetOrDefault(level);
  return row ? row->*list : none;
}
std::string StringOf(LevelInfo::Progress progress) {
  return fmt::format("{}/{}", progress.exp, progress.needed);
}
bool Contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

}  // namespace

const std::vector<LevelConfData>& LevelInfo::GetLevelDataList() { return Levels(); }
int LevelInfo::GetMaxLevel() { return Levels().empty() ? 0 : Levels().back().level; }
bool LevelInfo::IsHighest() { return GameManager::PlayerData().Level() >= GetMaxLevel(); }

LevelInfo::Progress LevelInfo::GetExpProgress(int level, int exp) {
  // A row's exp is the total at which its level begins, and below level 2 the start is 0. If level
  // 5 begins at 300 and level 6 at 450, a total of 380 gives 80 of 150.
  const int before = level < 2 ? 0 : ExpOf(level);
  // The level after the highest is capped to the highest itself. Then next equals before, and
  // needed becomes next instead of a difference of 0.
  const int next = ExpOf(std::min(level + 1, GetMaxLevel()));
  return {std::max(0, exp - before), next > before ? next - before : next};
}
std::string LevelInfo::GetExpProgressStr() {
  const NewPlayerData& player = GameManager::PlayerData();
  return StringOf(GetExpProgress(player.Level(), player.Exp()));
}
float LevelInfo::BarValue(int level, int exp) {
  const Progress progress = GetExpProgress(level, exp);
  // The second test also covers a needed of 0: progress is never negative, so it passes and the
  // division isn't reached.
  return level >= GetMaxLevel() || progress.exp >= progress.needed
             ? 1
             : float(progress.exp) / float(progress.needed);
}
Phrase LevelInfo::BarText(int level, int exp) {
  if (level >= GetMaxLevel()) return LanguageHelper::Text("bp_level_max_short");
  const Progress progress = GetExpProgress(level, exp);
  // The text is capped where GetExpProgressStr isn't: 170 of 150 reads 150/150.
  return StringOf({std::min(progress.exp, progress.needed), progress.needed});
}

const std::vector<int>& LevelInfo::GetLevelBuildUnlockList(int level) {
  return OpenedAt(level, &LevelConfData::unlockBuilds);
}
const std::vector<int>& LevelInfo::GetLevelUnlockItemList(int level) {
  return OpenedAt(level, &LevelConfData::unlockItems);
}
std::vector<ItemConf> LevelInfo::GetRewards(int level) {
  const LevelConfData* row = Config().GetOrDefault(level);
  return row ? row->rewards : std::vector<ItemConf>();
}
std::vector<int> LevelInfo::GetUnLockAllBuild() {
  const int level = GameManager::PlayerData().Level();
  std::vector<int> builds;
  for (const LevelConfData& row : Levels()) {
    // A building that is listed at two reached levels appears twice, since nothing removes
    // duplicates.
    if (row.level <= level) builds.insert(builds.end(), row.unlockBuilds.begin(), row.unlockBuilds.end());
  }
  return builds;
}

bool LevelInfo::IsUnLock(int itemId) {
  // 0 has to be tested apart, because every player's level would pass the comparison with it.
  const int level = GetItemUnLockLevelById(itemId);
  // The server knows what the player has had since it came with a lower level.
  return level && (GameManager::PlayerData().Level() >= level || NewBuildings().IsUnlocked(itemId));
}
int LevelInfo::GetItemUnLockLevelById(int itemId) {
  for (const LevelConfData& row : Levels()) {
    // The first row that lists the item wins: listed at 3 and 7, it gives 3.
    if (Contains(row.unlockItems, itemId)) return row.level;
  }
  return 0;
}
int LevelInfo::GetUnlockLevelBuildNum(int unitId) {
  int level = 0;
  for (const LevelConfData& row : Levels()) {
    // There is no early return, so a later row overwrites an earlier one: listed at 3 and 7, the
    // building gives 7.
    if (Contains(row.unlockBuilds, unitId)) level = row.level;
  }
  return level;
}
int LevelInfo::GetUnlockLevelNum(int unitId) {
  int level = 99;
  for (const LevelConfData& row : Levels()) {
    // Both lists are searched for the same id, and the last row with a match in either one
    // decides.
    if (Contains(row.unlockItems, unitId) || Contains(row.unlockBuilds, unitId)) level = row.level;
  }
  return level;
}

}  // namespace game
