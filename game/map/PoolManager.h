// Objects of the home map that are used again: the plots, one for each, and the icons that fly to the bars.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/map/MapConstruction.h"
#include "game/player/bars/ResourceFlightNode.h"

namespace game {

struct PoolInfo {
  std::string poolName;
  size_t poolSize = 0;     // no more idle icons are kept
  bool fixedSize = false;  // it makes no plots
};

class Pool {
 public:
  explicit Pool(PoolInfo info) : info_(std::move(info)) {}

  // The plot's one object, in that state. Null when it can't be made.
  MapConstruction* NextAvailableObject(int plotId, int state, int finishTime);
  // Takes the object, out of sight, in place of one in another state.
  void ReturnObjectToPool(MapConstruction& plot, int plotId);

  ResourceFlightNode* NextAvailableObject();
  void ReturnObjectToPool(ResourceFlightNode& node);

  // Forgets its objects; Destroy takes the plots out of the scene first.
  void ClearData() { plots_.clear(), nodes_.clear(); }
  void Destroy();

 private:
  PoolInfo info_;
  std::map<int, Ref<MapConstruction>> plots_;
  std::vector<Ref<ResourceFlightNode>> nodes_;
};

class PoolManager {
 public:
  static constexpr const char* kMapLock = "MapLock";

  PoolManager() { Init(); }
  // A new sign-in builds the plots anew.
  void Init() { CreatePools({{kMapLock}}); }
  // Each in place of one of its name. Names that are empty or doubled are errors in the log.
  void CreatePools(const std::vector<PoolInfo>& infos);

  // Null, or nothing, and a line in the log when there is no such pool.
  MapConstruction* GetObjectFromPool(const std::string& poolName, int plotId, int state, int finishTime);
  void ReturnObjectToPool(MapConstruction& plot, int plotId, const std::string& poolName);
  Pool& Icons() { return icons_; }

  void ClearData();
  void Destroy();

 private:
  std::map<std::string, Pool> poolMap_;
  Pool icons_{{"ResourceNodePool", 20, true}};
};

}  // namespace game
