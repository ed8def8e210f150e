// Dismisses the dialog or frame that it lies in. A line `CloseButton` in a template makes the round one at
// the upper right corner; with a place, a size and a skin of its own it is a "cancel" or an "OK".
#pragma once
#include "engine/ui/Button.h"

namespace game {

class CloseButton : public Button {
 protected:
  void Click() override;
};

// Beside a button in a template: where a tap beside the window closes nothing, the back key presses that
// button.
class BackKeyButton : public Component {};

}  // namespace game
