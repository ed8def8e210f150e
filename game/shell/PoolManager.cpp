/*
 * Lends out map objects for reuse. A plot stays in plots_ while it is in use, whereas an icon
 * leaves nodes_ until it is returned.
 */
#include "game/shell/PoolManager.h"

#include "game/shell/GameManager.h"

namespace game {

MapConstruction* PoolManager::NextAvailableObject(int plotId, int state, int finishTime) {
  Ref<MapConstruction>& plot = plots_[plotId];
  if (!plot) plot = MapConstruction::CreateMapPrefab(plotId, state, finishTime);
  // A plot that was just made passes through here too.
  if (plot) plot->UpdateMapData(state, finishTime);
  return plot;
}

void PoolManager::ReturnObjectToPool(MapConstruction& plot, int plotId) {
  Ref<MapConstruction>& kept = plots_[plotId];
  // An object in the same state as the kept one is neither stored nor hidden.
  if (kept && kept->mapState == plot.mapState) return;
  plot.object->SetActive(false);
  kept = &plot;
}

ResourceFlightNode* PoolManager::NextAvailableObject() {
  // Empty references are discarded on the way to a usable icon.
  while (!nodes_.empty()) {
    const Ref<ResourceFlightNode> node = nodes_.back();
    nodes_.pop_back();
    if (node) return node;
  }
  ResourceFlightNode* node = ResourceFlightNode::Create();
  // A new icon starts hidden, like a returned one, so the caller shows either.
  node->object->SetActive(false);
  return node;
}

void PoolManager::ReturnObjectToPool(ResourceFlightNode& node) {
  node.object->SetActive(false);
  if (nodes_.size() < kIdleNodes)
    nodes_.emplace_back(&node);
  else
    node.object->Destroy();
}

}  // namespace game
