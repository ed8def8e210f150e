// A closed area of the map, as it stands in the scene.
#pragma once
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/scene/Selectable.h"

namespace game {

struct MapArea {
  int regionId = 0;
  BuildState state = BuildState::Default;  // InBuilding: it is being opened; BuildFinish: it waits for a tap
  int finishTime = 0;                      // of the opening, in Unix seconds
};

// Pending
class AreaSelectable : public SelectableBase {
 public:
  MapArea mapArea;

  // Such a building stands in it.
  bool Holds(int unitId) const { return Run::Get<BuildDataManager>().GetAreaBuVantorId(unitId) == object; }
  // Its bubble and its worker follow its state.
  void UpdateBubble() {}
  void UpdateNpc() {}
};

}  // namespace game
