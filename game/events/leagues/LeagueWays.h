// The ways to a league's window, and from there to where its points are won. A part of LeagueMatchModule.
#pragma once
#include <functional>

#include "game/events/leagues/LeagueTables.h"

namespace game {

struct LeagueWays {
  // A toast for None.
  static void ShowLeagueMatchDialog(LeagueMatchType type);
  // Leads the player to the points; empty when there is no such place.
  static std::function<void()> GoActionOf(LeagueMatchType type);
  static void OnClickGoBtnEvent(LeagueMatchType type);
};

}  // namespace game
