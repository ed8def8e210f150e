// The league of the clans.
#pragma once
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
  int64_t guildLeagueBuildUid = 0;
};

}  // namespace game
