// Members of a clan ask each other for goods. A request is a card in their chat.
#pragma once
#include "game/config/records/ItemConfig.h"
#include "server/social/Groups.h"

namespace server {

// So many pieces somebody of the level may ask for; 0 for what can't be asked for.
int MostAskedFor(const game::ItemConfData& goods, int level);

// Tells the clan that the requests of somebody who has just left it take no more.
void ClosePleasOf(Realm& realm, const Group& clan, int former);

}  // namespace server
