// Which tutorials a player has yet to finish.
#pragma once
#include "server/Realm.h"

namespace server {

// The player needs none of those that are for players of up to that level.
void FinishGuides(Player& player, int level);
bool IsInGuide(Player& player, int guide);
// A tutorial shows how time is bought, for one gem or none. It does so a few times only.
bool TakeLesson(Player& player);

}  // namespace server
