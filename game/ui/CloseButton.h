// Dismisses the dialog or frame that it lies in. A line `CloseButton` in a template makes the round one at
// the upper right corner; with a place, a size and a skin of its own it is a "cancel" or an "OK".
#pragma once
#include <vector>

#include "engine/ui/Button.h"

namespace game {

class CloseButton : public Button {
 public:
  CloseButton() { isHarmless = true; }

  // The round ones with a cross that are on the screen, also those of panels that see to their closing
  // themselves.
  static std::vector<Button*> Crosses();

 protected:
  void Click() override;
};

// Beside a button in a template: the back key presses that button. In a window it does so where a tap beside
// the window closes nothing; on a screen of its own, such as a mini-game's, when no window is open.
class BackKeyButton : public Component {
 public:
  void Press();
  // The one that a finger would reach, too. Nothing happens while others lie over all of them. False when
  // none is on the screen.
  static bool PressShown();
};

}  // namespace game
