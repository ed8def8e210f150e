#include "server/features/Features.h"

namespace server {

void AddPresence(Service& on);
void AddSession(Service& on);

void AddFeatures(Service& game, Service& social) {
  AddPresence(game);
  AddSession(game);
}

}  // namespace server
