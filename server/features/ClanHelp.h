// Members of a clan ask each other for goods. A request is a card in their chat.
#pragma once
#include "server/social/Groups.h"

namespace server {

// Tells the clan that the requests of somebody who has just left it take no more.
void ClosePleasOf(Realm& realm, const Group& clan, int former);

}  // namespace server
