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

// Lets its object grow with its text or layout, but not beyond a size. Once capped, it keeps that size until
// this is enabled again.
class UGMLayoutMaxController : public Component {
 public:
  float maxWidth = 0, maxHeight = 0;  // 0: no limit
  FIELDS(maxWidth, maxHeight)

  void UpdateLayout();
  void OnEnable() override { SetFits(maxWidth > 0, maxHeight > 0, true); }
  void LateUpdate() override { UpdateLayout(); }

 private:
  void SetFits(bool width, bool height, bool fits);
};

using AdvancedLayoutElement = UGMLayoutMaxController;

}  // namespace game
