// Asks whether the player really wants to leave, and tells what they can come back for.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

class QuitGameDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<QuitGameDialog>(); }

  Part<Text> content;
  Part<Button> quitButton;
  Part<CloseButton> stayButton;
  FIELDS(content, quitButton, stayButton)

  void ShowStart() override;
};

}  // namespace game
