// Where the clans' league stands. "guild.league.info" tells it with the time until then: the end of the
// season, or during a recess the start of the next one.
#pragma once

namespace game {

enum class GuildLeagueMatchState { RaceInProgress, RecessPeriod };

}  // namespace game
