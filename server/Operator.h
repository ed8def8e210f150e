// What whoever runs the server can tell it to do.
#pragma once
#include <string>
#include <string_view>

#include "server/Realm.h"

namespace server {

// "ban 100002 30": that player may not write to the world for 30 minutes; 0 lifts it. Returns what to answer.
std::string Obey(Realm& realm, std::string_view order);

}  // namespace server
