// When and where each player's game runs.
#pragma once
#include "server/Realm.h"

namespace server {

// To the minute; now, for a player who is online; 0 for one who never was.
int64_t WhenLastSeen(Player& player);
// The people who have entered last, the latest first: a few hundred at most. Some may have left for good.
const std::vector<int>& LatestVisitors(Realm& realm);

}  // namespace server
