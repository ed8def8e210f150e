// Finds room on an island, and lays the paths there.
#pragma once
#include <optional>

#include "server/features/Island.h"

namespace server {

// Unturned, with its lowest corner there.
Building& PutBuildingAt(Island& island, int unit, engine::IVec3 corner);

class Site {
 public:
  explicit Site(Island& island);

  // The free cells of that size that are nearest to `near`, with a free cell or a path all around if
  // `isApart`. Clears further plots when the land is full; none when that doesn't help.
  std::optional<game::CellRect> FindRoom(engine::IVec3 size, engine::IVec3 near, bool isApart);
  // Makes land of some further plots, the nearest first. False when there are none.
  bool ClearPlots(engine::IVec3 near);
  // Like PutBuildingAt, on free cells.
  void Put(int unit, engine::IVec3 corner);
  // From the front of those cells to the nearest path, if there is a way.
  void LayPath(const game::CellRect& from);
  // Makes all paths of that road, and joins their pieces.
  void Pave(int road);

  bool IsFree(engine::IVec3 cell) const { return free_.IsFree(cell) && !paths_.Has(cell); }
  // In the order in which they were laid.
  const std::vector<engine::IVec3>& Paths() const { return pathCells_; }

 private:
  void FindFreeCells();
  bool Fits(const game::CellRect& cells, bool isApart) const;

  Island& island_;
  game::CellSet free_, paths_;
  game::CellRect bounds_;  // of all plots and the first land
  std::vector<engine::IVec3> pathCells_;
};

}  // namespace server
