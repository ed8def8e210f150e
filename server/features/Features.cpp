#include "server/features/Features.h"

namespace server {

void AddExchange(Service& on);
void AddIslandFeature(Service& on);
void AddPaving(Service& on);
void AddPresence(Service& on);
void AddProductionFeature(Service& on);
void AddSession(Service& on);
void AddUnlocksFeature(Service& on);
void AddWarehouseFeature(Service& on);

void AddFeatures(Service& game, Service& social) {
  for (auto* add : {AddPresence, AddSession, AddIslandFeature, AddPaving, AddUnlocksFeature,
                    AddProductionFeature, AddWarehouseFeature, AddExchange})
    add(game);
}

}  // namespace server
