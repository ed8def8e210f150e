// Nobody passes for somebody else: two names that look the same are the same.
#pragma once
#include <string_view>

#include "server/Realm.h"

namespace server {

// Another player or a neighbour has that name, or nothing of it can be seen.
bool IsNameTaken(Realm& realm, int self, std::string_view name);
// From now on it is that player's, unless it is taken.
void TakeName(Realm& realm, int id, std::string_view name);
void ReleaseName(Realm& realm, int id);

}  // namespace server
