#include "server/features/Features.h"

namespace server {

void AddIslandFeature(Service& on);
void AddPresence(Service& on);
void AddProductionFeature(Service& on);
void AddSession(Service& on);
void AddWarehouseFeature(Service& on);

void AddFeatures(Service& game, Service& social) {
  for (auto* add : {AddPresence, AddSession, AddIslandFeature, AddProductionFeature, AddWarehouseFeature})
    add(game);
}

}  // namespace server
