// Objects of the home map that are used again: the plots, one for each, and the icons that fly to the bars.
#pragma once
#include <map>
#include <vector>

#include "game/map/MapConstruction.h"
#include "game/player/bars/ResourceFlightNode.h"

namespace game {

class PoolManager {
 public:
  // Forgets the plots: a new sign-in builds them anew.
  void Init() { plots_.clear(); }

  // The plot's one object, in that state. Null when it can't be made.
  MapConstruction* NextAvailableObject(int plotId, int state, int finishTime);
  // Takes the object, out of sight, in place of one in another state.
  void ReturnObjectToPool(MapConstruction& plot, int plotId);

  ResourceFlightNode* NextAvailableObject();
  void ReturnObjectToPool(ResourceFlightNode& node);

 private:
  static constexpr size_t kIdleNodes = 20;  // no more are kept

  std::map<int, Ref<MapConstruction>> plots_;
  std::vector<Ref<ResourceFlightNode>> nodes_;
};

}  // namespace game
