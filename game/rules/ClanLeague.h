// Where the clans' league stands. "guild.league.info" tells it by a state and a time that only mean something
// together.
#pragma once
#include <cstdint>

namespace game {

enum class GuildLeagueMatchState { RaceInProgress, RecessPeriod };

struct ClanLeaguePhase {
  GuildLeagueMatchState LeagueState = GuildLeagueMatchState::RecessPeriod;
  int64_t SeasonEndTime = 0;  // Unix seconds; during a recess, when the next season starts
};

}  // namespace game
