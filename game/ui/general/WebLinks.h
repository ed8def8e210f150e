// Stands beside a Text: a tap on one of its links shows that page.
#pragma once
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace game {

class WebLinks : public Visual, public PressTarget {
 public:
  Hit Test(Vec2 point) const override {
    return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
  }
  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace game
