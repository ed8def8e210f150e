// A plot of the map, as it stands in the scene.
#pragma once
#include "engine/scene/Object.h"

namespace game {

// Pending
class MapConstruction : public Component {
 public:
  int mapId = 0, mapState = 0;
  int finishTime = 0;
  // Looks as that state does.
  void UpdateMapData(int state, int finish) { mapState = state, finishTime = finish; }
};

}  // namespace game
