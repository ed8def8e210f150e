// What the player hasn't seen of the leagues yet: rewards that wait, and seasons that are new. A part of
// LeagueMatchModule.
#pragma once
#include <cstdint>
#include <map>

#include "game/events/leagues/LeagueTables.h"
#include "game/protocol/GameFwd.h"

namespace game {

class LeagueBadges {
 public:
  void PushPushLeagueStatusInfo(const ws::Resp& resp);

  int GetAllLeagueReaCount() const;  // how many leagues have a reward
  // The leagues that take turns have one badge for all.
  bool GetLeagueReaCountByMatchType(LeagueMatchType type) const;
  // The player has seen that league.
  void UpdateRedDot(LeagueMatchType type);

  // Whether this device hasn't told of that season yet.
  static bool GetIsNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd);
  static void SetNewLeagueMatch(LeagueMatchType type, int64_t seasonEnd);

 private:
  std::map<int, int> status_;  // by league, both as the server numbers them
};

}  // namespace game
