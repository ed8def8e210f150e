// The grid over the home map while something is placed: lines round the cells on which the player can build,
// a shade over all else, and a tile on each cell that the unit would cover, green where it may stand and red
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
  void DrawGround();

  std::vector<Tile> tiles_;
  std::vector<Line> lines_;
  std::vector<Mark> shade_;
  bool showsLines_ = false;
};

}  // namespace game
