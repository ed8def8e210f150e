// Two small helps for windows with popups.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace game {

// A tap on it hides the target, and the child "Popup" of everything in the container.
class CloseOn : public Visual, public PressTarget {
 public:
  Ref<Object> target, container;

  Hit Test(Vec2 point) const override {
    return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
  }
  void OnPointerClick(const PointerEvent& event) override;
};

// A button that opens the panel for enlarging a warehouse, and says where the materials come from.
class Capacity : public Button {
 public:
  Ref<Object> upgradePanel;
  Ref<Text> hint;

 protected:
  void Click() override;
};

}  // namespace game
