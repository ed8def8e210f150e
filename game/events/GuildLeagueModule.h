// The league of the clans.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class GuildLeagueModule : public BaseModule {
 public:
  GuildLeagueModule() : BaseModule(ModuleType::Farm) {}

  void AcceptGetGuildLeagueRankResp(const ws::GetGuildLeagueRankResp& message) {}
  void AcceptGetGuildLeagueHistoryResp(const ws::GetGuildLeagueHistoryResp& message) {}
  void ShowGuildLeagueMatchDialog() {}
  // `range`: 1 in the clan's room, 2 in the whole world.
  std::vector<ItemConf> GetRewardListByRank(int rank, int range) const { return {}; }
  int64_t seasonEndTime = 0;  // Unix seconds
  int64_t guildLeagueBuildUid = 0;
};

}  // namespace game
