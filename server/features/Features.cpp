#include "server/features/Features.h"

namespace server {

void AddExchange(Service& on);
void AddIslandFeature(Service& on);
void AddPresence(Service& on);
void AddProductionFeature(Service& on);
void AddSession(Service& on);
void AddWarehouseFeature(Service& on);

void AddFeatures(Service& game, Service& social) {
  for (auto* add :
       {AddPresence, AddSession, AddIslandFeature, AddProductionFeature, AddWarehouseFeature, AddExchange})
    add(game);
}

}  // namespace server
