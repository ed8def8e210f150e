// Dismisses the dialog or frame that it lies in. The back key presses it where a tap beside the window closes
// nothing. A line `CloseButton` in a template makes the round one at the upper right corner; with a place, a
// size and a skin of its own it is a "cancel" or an "OK".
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
  // What a key does to a button.
  static void Press(Button& button);

 protected:
  void Click() override;
};

// Beside a button in a template: the back key presses that button wherever a finger would reach it, too.
class BackKeyButton : public Component {
 public:
  bool leadsAway = false;  // from where the player is, such as home from an expedition
  FIELDS(leadsAway)

  void OnEnable() override;
};

}  // namespace game
