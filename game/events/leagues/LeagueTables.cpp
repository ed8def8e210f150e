/*
 * Answers questions about the leagues from the configuration, and adds up what goods score. The
 * lookups share GetLeagueMatchConfData and have a fallback for a league without a row: it counts
 * as Resident and needs a score of 0.
 */
#include "game/events/leagues/LeagueTables.h"

#include "game/config/ConfigModule.h"
#include "game/config/records/LeagueConfig.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {

using enum LeagueMatchType;
using enum LeagueMatchCycleType;

LeagueMatchType LeagueTables::GetLeagueMatchType(int id) {
  // The numbers run without a gap up to Harbor, 10, and LaborUnion stands apart at 100. So 11 and
  // 99 both give None.
  const bool isKnown = (id >= int(None) && id <= int(Harbor)) || id == int(LaborUnion);
  return isKnown ? LeagueMatchType(id) : None;
}

const RotationLeagueMatchConfData* LeagueTables::GetLeagueMatchConfData(LeagueMatchType type) {
  return FindRow(GameManager::ConfigModule().newConfigTable.leagueConfig->leagueTypeTargetItems,
                 &RotationLeagueMatchConfData::typeId, int(type));
}

LeagueMatchCycleType LeagueTables::GetLeagueMatchCycleType(LeagueMatchType type) {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  return row ? LeagueMatchCycleType(row->cycleType) : Resident;
}

int LeagueTables::GetLeagueMatchScore(LeagueMatchType type) {
  const RotationLeagueMatchConfData* row = GetLeagueMatchConfData(type);
  return row ? row->condition : 0;
}

int LeagueTables::GetScoreKeyByMatchType(LeagueMatchType type) {
  // Leagues of the GameResident cycle share the key of the rotation.
  return GetLeagueMatchCycleType(type) == Resident ? kResidentLeagueMatchScoreKey
                                                   : kRotationLeagueMatchScoreKey;
}

ItemConf LeagueTables::GetScoreRewardByItem(LeagueMatchType type, const std::vector<ItemConf>& goods) {
  int score = 0;
  for (const ItemConf& item : goods) {
    const std::vector<ItemConf>& scores = ItemInfo::GetItemLeagueScore(item.id);
    // Only the item's first score counts here, and the league chooses just the key. Two items that
    // score 5 and 3 give 10 here, but 16 in GetScoreAllCount.
    if (!scores.empty()) score += scores.front().num * item.num;
  }
  return {GetScoreKeyByMatchType(type), score};
}

int LeagueTables::GetScoreAllCount(const std::vector<ItemConf>& goods) {
  int score = 0;
  for (const ItemConf& item : goods)
    for (const ItemConf& each : ItemInfo::GetItemLeagueScore(item.id)) score += each.num * item.num;
  return score;
}

}  // namespace game
