// The grid over the home map while something is placed: lines between the cells, a shade where the player
// can't build at all, and a tile on each cell that the unit would cover, green where it may stand and red
// where not.
#pragma once
#include "engine/stage/Accent.h"
#include "game/rules/GridUtil.h"

namespace game {

class MapGridEditCtrl : public Accent {
 public:
  // In place of the tiles that were there. Without a unit all are green.
  void UpdataGridMapPlane(const CellRect& cells, int unitId);
  void RemovePlaneForBuilding() { tiles_.clear(); }
  void SetMapLineShowOfClose(bool on);

  static Mark TileOn(IVec3 cell, Color color);
  void Show(RenderWorld& world) const override;

 private:
  struct Tile {
    IVec3 cell;
    bool fits;
  };
  std::vector<Tile> tiles_;
  std::vector<Mark> shade_;  // while the lines show
  bool showsLines_ = false;
};

}  // namespace game
