// For what the engine's Layout doesn't do.
#pragma once
#include "engine/ui/Box.h"

namespace game {

// A grid that begins in any corner and fills rows or columns first. Its children hang in the upper left, or
// with `centred` in the middle, a short last line too.
class UGMGridLayoutGroup : public Component {
 public:
  bool fromRight = false, fromBottom = false;  // the corner
  bool columnsFirst = false;
  bool centred = false;
  Vec2 cellSize{100}, spacing{0};
  int fixedColumns = 0, fixedRows = 0;  // with neither, as many as fit
  FIELDS(fromRight, fromBottom, columnsFirst, centred, cellSize, spacing, fixedColumns, fixedRows)

  void LateUpdate() override;

 private:
  // How many of `count` stand in a row or, columns first, in a column.
  int LineLength(int count) const;
};

// Keeps its object from growing beyond a size, and with it a layout that fits itself round it.
class UGMLayoutMaxController : public Component {
 public:
  float maxWidth = 0, maxHeight = 0;  // 0: no limit
  FIELDS(maxWidth, maxHeight)

  void UpdateLayout();
  void LateUpdate() override { UpdateLayout(); }
};

using AdvancedLayoutElement = UGMLayoutMaxController;

}  // namespace game
