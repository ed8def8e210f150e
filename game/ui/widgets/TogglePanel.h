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
  void Awake() override;
  void OnPointerClick(const PointerEvent& event) override;

 private:
  void Show(bool selected);
};

// The ToggleButtons below it register themselves with the nearest panel. Others can be added.
class TogglePanel : public Component {
 public:
  void RegisterToggleItem(ToggleButton& button);
  void UnRegisterToggleItem(const ToggleButton& button);
  // None is chosen any more.
  void Toggle();

 private:
  std::vector<Ref<ToggleButton>> toggleButtons_;
};

}  // namespace game
