// "league_config": the leagues and their rewards.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct RotationLeagueMatchConfData {
  int typeId = 0;
  std::vector<int> targetItems;  // whose production scores
  int condition = 0;             // score to take part
  int cycleType = 0;
  int unlockLevel = 0;
  FIELDS(typeId, targetItems, condition, cycleType, unlockLevel)
};
struct LeagueMatchConfData {
  int id = 0;
  int level = 0;  // of the room
  int rank = 0;
  std::vector<ItemConf> rewardList;
  int rankType = 0;  // 1: in the room, 2: of all players
  std::vector<int> matchTypeList;
  FIELDS(id, level, rank, rewardList, rankType, matchTypeList)
};
struct GuildLeagueConfData {
  int id = 0;
  int level = 0;
  int rank = 0;
  std::vector<ItemConf> rewardList;
  int rankType = 0;
  FIELDS(id, level, rank, rewardList, rankType)
};

struct LeagueConfig {
  std::vector<RotationLeagueMatchConfData> leagueTypeTargetItems;
  std::vector<LeagueMatchConfData> personalLeagueRwd;
  std::vector<GuildLeagueConfData> guildRankRwd;
  FIELDS(leagueTypeTargetItems, personalLeagueRwd, guildRankRwd)
  void Init() {}
};

}  // namespace game
