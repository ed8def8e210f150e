// Between the pivot of a UI object and its middle.
#pragma once
#include "engine/ui/Box.h"

namespace game {

struct RectTransformKit {
  // From the pivot to the middle, as large as it is shown.
  static Vec2 CalcPivotPositionOffset(const Box& box) {
    return box.Local().Center() * box.object->LocalScale().x;
  }
  // Without regard to its scale.
  static Vec2 CenterPositionToPivotPosition(const Box& box, Vec2 center) {
    return center - box.Local().Center();
  }
  static Vec2 PivotPositionToCenterPosition(const Box& box, Vec2 pivot) {
    return pivot + box.Local().Center();
  }
};

}  // namespace game
