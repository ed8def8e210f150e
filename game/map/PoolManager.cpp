/*
 * Keeps objects of the home map for reuse, in pools found by name. A plot's object is made on the
 * first request for its plot id, then brought to the wanted state on each request, and it stays in
 * the pool while in use. Flight icons are interchangeable instead: one leaves the stack when it is
 * handed out, and has to come back through ReturnObjectToPool to be used again.
 */
#include "game/map/PoolManager.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"

namespace game {

MapConstruction* Pool::NextAvailableObject(int plotId, int state, int finishTime) {
  Ref<MapConstruction>& plot = plots_[plotId];
  // A fixed pool refuses only to make a plot; one that it already keeps is still handed out below.
  if (!plot && info_.fixedSize) {
    LogWarning("No object available & cannot grow pool: {}", info_.poolName);
    return nullptr;
  }
  if (!plot) plot = MapConstruction::CreateMapPrefab(plotId, state, finishTime);
  if (plot) plot->UpdateMapData(state, finishTime);
  return plot;
}

void Pool::ReturnObjectToPool(MapConstruction& plot, int plotId) {
  Ref<MapConstruction>& kept = plots_[plotId];
  if (kept && kept->mapState == plot.mapState) return;
  plot.object->SetActive(false);
  kept = &plot;
}

ResourceFlightNode* Pool::NextAvailableObject() {
  while (!nodes_.empty()) {
    const Ref<ResourceFlightNode> node = nodes_.back();
    nodes_.pop_back();
    if (node) return node;
  }
  ResourceFlightNode* node = ResourceFlightNode::Create();
  node->object->SetActive(false);
  return node;
}

void Pool::ReturnObjectToPool(ResourceFlightNode& node) {
  node.object->SetActive(false);
  // With a poolSize of 20, the twentieth idle icon is still kept and the next one to come back is
  // destroyed.
  if (nodes_.size() < info_.poolSize)
    nodes_.emplace_back(&node);
  else
    node.object->Destroy();
}

void Pool::Destroy() {
  for (const auto& [plotId, plot] : plots_)
    if (plot) plot->object->Destroy();
  ClearData();
}

void PoolManager::CreatePools(const std::vector<PoolInfo>& infos) {
  for (size_t i = 0; i < infos.size(); ++i) {
    const std::string& name = infos[i].poolName;
    if (name.empty()) LogError("Pool {} does not have a name!", i);
    // Starting at i + 1 compares each pair once. A doubled name is logged but not refused: of A,
    // B, A, the pool made from the last entry is the one that stays.
    for (size_t j = i + 1; j < infos.size(); ++j)
      if (infos[j].poolName == name)
        LogError("Pool {} & {} have the same name. Assign different names.", i, j);
    LogInfo("Creating Pool: {}", name);
    poolMap_.insert_or_assign(name, Pool(infos[i]));
  }
}

MapConstruction* PoolManager::GetObjectFromPool(const std::string& poolName, int plotId, int state,
                                                int finishTime) {
  if (auto* pool = FindValue(poolMap_, poolName)) return pool->NextAvailableObject(plotId, state, finishTime);
  LogError("Invalid pool name specified: {}", poolName);
  return nullptr;
}

void PoolManager::ReturnObjectToPool(MapConstruction& plot, int plotId, const std::string& poolName) {
  const auto pool = poolMap_.find(poolName);
  if (pool == poolMap_.end()) return LogWarning("No pool available with name: {}", poolName);
  pool->second.ReturnObjectToPool(plot, plotId);
}

void PoolManager::ClearData() {
  for (auto& [name, pool] : poolMap_) pool.ClearData();
}

void PoolManager::Destroy() {
  for (auto& [name, pool] : poolMap_) pool.Destroy();
}

}  // namespace game
