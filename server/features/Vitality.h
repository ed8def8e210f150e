// The life tree. Harvests and orders raise the player's vitality, each hour lowers it, and its stage brings
// the blessings of life_stages.csv.
#pragma once
#include "server/Realm.h"

namespace server {

// In percent: how often a crop is golden and yields double.
int GoldenCropChance(Player& player);

}  // namespace server
