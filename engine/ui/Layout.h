// Places the active children of a UI object in a row, a column or a grid, and can fit the object to them.
#pragma once
#include "engine/ui/Box.h"

namespace engine {

class Layout final : public Component {
 public:
  enum class Direction { Row, Column, Grid };

  Direction direction = Direction::Column;
  Vec2 spacing{0};
  float left = 0, bottom = 0, right = 0, top = 0;  // free edges
  // Where the children stand when there is room left: (0,1) is the upper left.
  Vec2 align{0, 1};
  // Grid: the size of each child, and how many stand in a line; 0 takes as many as fit.
  Vec2 cell{100};
  int columns = 0;
  // Across the direction, children become as wide as there is room.
  bool stretch = false;
  // The object becomes as wide or as high as its children need.
  bool fitWidth = false, fitHeight = false;
  // Children of a row or a column that need more than its room become smaller, all alike.
  bool shrinks = false;
  // In a row or a column, the child of that name gets the room that the others leave.
  std::string fills;

  FIELDS(direction, spacing, left, bottom, right, top, align, cell, columns, stretch, fitWidth, fitHeight,
         shrinks, fills)

  // Call it after changing a value above. The children are placed before the frame is painted.
  void Refresh();
  // Places them now, for those who read positions in the same frame.
  void Apply();

  void OnEnable() override { queued_ = false, Refresh(); }

 private:
  friend class LayoutQueue;
  void PlaceLine(const std::vector<Box*>& children);
  void PlaceGrid(const std::vector<Box*>& children);
  void Fit(Vec2 content);

  bool queued_ = false;
};

// The layouts that have to be worked out again.
class LayoutQueue {
 public:
  void Add(Layout& layout) { waiting_.emplace_back(&layout); }
  // Inner ones first, until all are at rest.
  void Run();

 private:
  std::vector<Ref<Layout>> waiting_;
};

}  // namespace engine
