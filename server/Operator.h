// Commands for the person who runs the server.
#pragma once
#include <string>
#include <string_view>

#include "server/Server.h"

namespace server {

// Returns what to answer.
//   ban 100002 30    that player may not write to the world for 30 minutes; 0 lifts it
//   signout 100002   that player has to sign in again on every device: somebody else was in their account
std::string Obey(Server& server, std::string_view order);

}  // namespace server
