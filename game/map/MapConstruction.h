// A plot of the map, as it stands in the scene.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct PlotInfo;

// Pending
class MapConstruction : public Component {
 public:
  int mapId = 0, mapState = 0;
  int finishTime = 0;
  // Looks as that state does.
  void UpdateMapData(int state, int finish) { mapState = state, finishTime = finish; }
  // The border that invites the player to unlock it.
  void SetLineState(bool on) {}

  // --- Making them ---
  static void CreateUnlockedMap(int plotId, const PlotInfo& info, bool isFriend) {}
  static void CreatelockedMap(int plotId, bool isFriend) {}
  // Null when there is no model for that state.
  static MapConstruction* CreateMapPrefab(int plotId, int state, int finishTime) { return nullptr; }
};

}  // namespace game
