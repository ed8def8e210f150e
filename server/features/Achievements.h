// Achievements in stages, the medals of the profile, and the counters of a player's life.
#pragma once
#include "server/Realm.h"

namespace server {

struct Achievements {
  std::map<int, int> counts;        // by medal
  std::map<int, Moment> claimedAt;  // by task
  std::vector<int> claimedStages;
  std::map<int, int> experience;  // by the game's ExperienceType
  int leaguesWon = 0;
  FIELDS(counts, claimedAt, claimedStages, experience, leaguesWon)
};

// A league has ended, with that place in its room. The best one counts for the medals.
void NoteLeagueRank(Player& player, int rank);

// How often they have helped others, with orders and in their clan.
int TimesHelped(Player& player);

}  // namespace server
