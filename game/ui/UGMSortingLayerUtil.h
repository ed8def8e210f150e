// Keeps the canvas of its object so many orders over or under another canvas. Changes take effect at the end
// of the frame, when the other one's order is final. On an object without a canvas it does nothing.
#pragma once
#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"

namespace game {

class UGMSortingLayerUtil : public Component {
 public:
  // For all of them below the object, hidden ones included. Nothing happens where an argument is null.
  static void ResetOffsetSorting(Object* below);
  static void SetTargetCanvas(Object* below, Canvas* target);

  // Looks at its target once more.
  void ResetOffsetSorting() { isDue_ = true; }
  // Null: it stays where it is.
  void SetTargetCanvas(Canvas* target);
  void SetOffsetSorting(int offset);
  void SetOffsetSorting(int offset, Canvas* target);
  int OffsetSorting() const { return offsetSorting; }

  int offsetSorting = 0;
  FIELDS(offsetSorting)

  void OnEnable() override { ResetOffsetSorting(); }
  void LateUpdate() override;

 private:
  Ref<Canvas> target_;
  bool isDue_ = false;
};

}  // namespace game
