// A closed area of the map: how far the player is with it, and what the layout says of it.
#pragma once
#include <vector>

#include "game/config/records/LayoutConfigConfig.h"
#include "game/rules/BuildRecords.h"
#include "game/rules/GridUtil.h"

namespace game {

struct MapArea {
  int regionId = 0;
  BuildState state = BuildState::Default;  // InBuilding: it is being opened; BuildFinish: it waits for a tap
  int finishTime = 0;                      // of the opening, in Unix seconds
  bool operator==(const MapArea&) const = default;

  // From the server's record.
  static BuildState GetStateByTime(int serverState, int64_t finishTime);
  // Null when the map has no such area.
  static const LayoutConfigConfig::DetailList* Layout(int regionId);
  // An empty one then.
  const LayoutConfigConfig::DetailList& DetailList() const;

  CellRect Cells() const { return GridUtil::GetCells(DetailList().Pos(), DetailList().Size()); }
  bool Has(int unitId) const;
  // The building that it is called after.
  int BuildId() const;
  // That the player needs; 0: any.
  int Level() const;
  // Its costs, and what else the player has to have.
  std::vector<ItemConf> Materials() const;
};

}  // namespace game
