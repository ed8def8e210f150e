// The personal leagues.
#pragma once
#include "game/config/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class LeagueMatchModule : public BaseModule {
 public:
  LeagueMatchModule() : BaseModule(ModuleType::Farm) {}

  void AcceptPushUserLeagueInfos(const ws::PushUserLeagueInfos& message) {}
  void AcceptLeagueMatchChangeEvent(const ws::PushLeagueInfoChange& message) {}
  void PushPushLeagueStatusInfo(const ws::Resp& resp) {}
  void AcceptGetPersonalLeagueRankRespV2(const ws::Resp& resp) {}
  // What the player's leagues count for the item.
  std::vector<ItemConf> ScoresFor(int itemId) const { return {}; }
};

}  // namespace game
