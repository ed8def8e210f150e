#include "server/features/Features.h"

namespace server {

void AddSession(Service& on);

void AddFeatures(Service& game, Service& social) { AddSession(game); }

}  // namespace server
