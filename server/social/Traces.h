// What players have left with others, such as news and posts, goes with their account.
//
//   LeaveTrace(realm, author, owner);          // wherever something of one player's is kept with another
//   on.AccountDeletion([](Player& gone, const std::vector<Player*>& others) { … });
#pragma once
#include "server/Realm.h"

namespace server {

void LeaveTrace(Realm& realm, int who, int where);
// All of it, with the player.
void ForgetPlayer(Player& player);

}  // namespace server
