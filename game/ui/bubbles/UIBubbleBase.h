// A cell that tells more for as long as a finger is on it.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"

namespace game {

class UIBubbleBase : public View, public PressTarget {
 public:
  // What pops up. It may lie anywhere, and cells may share one. Without it a press does nothing.
  OptPart<Object> itemInfo;
  FIELDS(itemInfo)

  // Who hears showAction fills itemInfo and makes it active, if there is something to tell.
  Signal<> showAction, closeAction;

  // Also for a drag that begins on the cell.
  void Close();

  void Start() override;
  void OnDisable() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { Close(); }

 private:
  bool held_ = false;
};

}  // namespace game
