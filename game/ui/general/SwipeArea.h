// A place that is tapped or swiped sideways. One press counts once.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace game {

class SwipeArea : public Visual, public PressTarget, public DragTarget {
 public:
  Signal<> onTap;
  Signal<int> onSwipe;  // 1 to the right, -1 to the left

  Hit Test(Vec2 point) const override {
    return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
  }
  void OnPointerDown(const PointerEvent&) override { isUsed_ = false; }
  void OnPointerClick(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

 private:
  bool isUsed_ = false;
};

}  // namespace game
