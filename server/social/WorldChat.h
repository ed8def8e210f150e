// Who may not write to the world, and the page that translates messages.
#pragma once
#include "server/Realm.h"

namespace server {

// Until that second; one that has passed lifts the ban. The game is told.
void BanFromWorldChat(Player& player, Moment until);

}  // namespace server
