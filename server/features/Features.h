// What players can do on the server. A new feature is a file here and a line in Features.cpp.
#pragma once
#include "server/Service.h"

namespace server {

void AddFeatures(Service& game, Service& social);

}  // namespace server
