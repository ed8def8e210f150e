// Asks whether the player really wants to leave, and tells what they can come back for.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

class QuitGameDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<QuitGameDialog>(); }

  Part<Object> goal;  // for the days to come, as the clipboard names it
  Part<Image> goalPicture;
  Part<Text> goalText, content;
  Part<Button> quitButton;
  Part<CloseButton> stayButton;
  FIELDS(goal, goalPicture, goalText, content, quitButton, stayButton)

  void ShowStart() override;

 private:
  void ShowGoal();
};

}  // namespace game
