#include "server/features/Features.h"

namespace server {

void AddIslandFeature(Service& on);
void AddPresence(Service& on);
void AddProductionFeature(Service& on);
void AddSession(Service& on);

void AddFeatures(Service& game, Service& social) {
  for (auto* add : {AddPresence, AddSession, AddIslandFeature, AddProductionFeature}) add(game);
}

}  // namespace server
