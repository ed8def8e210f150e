// Tells that the player has signed in on another device, and signs in here again when they want it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

class TopMarkDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<TopMarkDialog>(); }

  Part<Text> title, content;
  Part<Button> signInButton;
  FIELDS(title, content, signInButton)

  void ShowStart() override;
  int Layer() const override { return UILayerConst::HighLayer; }
};

}  // namespace game
