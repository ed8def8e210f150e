// Buttons of which the tapped one looks chosen and all others of their panel don't.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"

namespace game {

class ToggleButton : public View, public PressTarget {
 public:
  OptPart<Object> selectGameObject, unSelectGameObject;  // each seen in its state
  FIELDS(selectGameObject, unSelectGameObject)

  Signal<> selectEvent, unSelectEvent;

  void Select() { Show(true); }
  void UnSelect() { Show(false); }
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show(bool selected);
};

// All ToggleButtons below it belong together, but for those of a panel further in.
class TogglePanel : public Component {
 public:
  // None is chosen any more.
  void Toggle();
};

}  // namespace game
