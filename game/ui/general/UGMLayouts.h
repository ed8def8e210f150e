// Layouts for what the engine's Layout doesn't do.
#pragma once
#include "engine/ui/Box.h"

namespace game {

// A grid that begins in any corner and fills rows or columns first.
class UGMGridLayoutGroup : public Component {
 public:
  bool fromRight = false, fromBottom = false;  // the corner
  bool columnsFirst = false;
  float left = 0, bottom = 0, right = 0, top = 0;  // free edges
  // Where the cells stand when there is room left: (0,1) is the upper left. In the middle a short last row
  // has a middle of its own.
  Vec2 align{0, 1};
  Vec2 cellSize{100}, spacing{0};
  int fixedColumns = 0, fixedRows = 0;  // with neither, as many as fit
  // The object becomes as wide or as high as its cells need.
  bool fitWidth = false, fitHeight = false;
  FIELDS(fromRight, fromBottom, columnsFirst, left, bottom, right, top, align, cellSize, spacing,
         fixedColumns, fixedRows, fitWidth, fitHeight)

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
