// Achievements in stages, the medals of the profile, and the counters of a player's life.
#pragma once
#include "server/Realm.h"

namespace server {

struct Achievements {
  std::map<int, int> counts;         // by medal
  std::map<int, int64_t> claimedAt;  // by task
  std::vector<int> claimedStages;
  std::map<int, int> experience;  // by the game's ExperienceType
  FIELDS(counts, claimedAt, claimedStages, experience)
};

// How often they have helped others, with orders and in their clan.
int TimesHelped(Player& player);

}  // namespace server
