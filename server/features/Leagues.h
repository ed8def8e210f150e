// The leagues: what players do scores in each of them, and the places that they have reached when a season
// ends wait until they claim the rewards. A personal season is a week. The clans' league is in
// ClanLeague.cpp.
#pragma once
#include "game/config/records/ItemConf.h"
#include "server/Realm.h"
#include "server/features/Items.h"

namespace server {

constexpr int kClanLeague = 100;  // as the game numbers it; the others are those of leagues.csv
constexpr const char* kClanChests = "guildLeague";  // the track that all members of a clan fill together

struct Leagues {
  struct Standing {
    int season = 0, room = 1, score = 0;
    int level = 0;  // the player's at their first score: rivals stay as strong for the whole season
    FIELDS(season, room, score, level)
  };
  // Of a season that is over. `rewards` are what the places bring, `prizes` the same with the chests opened.
  struct Result {
    int league = 0, season = 0, room = 0, score = 0, roomRank = 0, globalRank = 0;
    std::vector<game::ItemConf> rewards, prizes;
    int level = 0;    // see Standing
    int players = 0;  // of the clan, in the clans' league
    FIELDS(league, season, room, score, roomRank, globalRank, rewards, prizes, level, players)

    // What the game shows: the rewards, and what their chests held.
    ItemCounts Won() const;
  };
  std::map<int, Standing> byLeague;
  std::vector<Result> results;  // those that wait, the oldest first
  int likes = 0;                // so many have counted
  FIELDS(byLeague, results, likes)

  // The oldest of that league, or null.
  const Result* Waiting(int league) const;
};

// What the best rivals of the first room reach in a week, against a player of that level.
int BestRival(int league, int level);

// Tells the game which leagues there are for the player, and how they stand there.
void TellStandings(Player& player);

// Leaves the rewards for the player to claim.
void AddResult(Player& player, Leagues::Result result);

// What orders and ships of a member are worth also counts for their clan.
void ScoreForClan(Player& player, int points);
// What they have earned with their clan is theirs, also when they leave it.
void SettleWithClan(Player& player);
// What all members of the player's clan have scored in that week, for the chests that they fill together.
struct CommonProgress ClanProgress(Player& player, int week);
// What somebody has brought to their clan in this season.
int ClanPointsOf(Player& viewer, int id);
// Tells the game's settings when clans compete.
void PlanClanLeague(ws::GameConfig& config);

// For benchmarks: how many rivals there are in each league.
struct LeagueCrowd {
  int rivals = 150;
};

}  // namespace server
