// The server only talks to newer versions of the game: there is no way past it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

class UpdateVersionDialog : public UI::DialogWith<int> {
 public:
  static void ShowDialog(int version) { UI::Show<UpdateVersionDialog>(version); }

  Part<Text> title, content;
  Part<Button> confirm;
  FIELDS(title, content, confirm)

  bool IsCanCloseByClickMask() const override { return false; }
  void Awake() override;
  void ShowStart() override;
  int Layer() const override { return UILayerConst::HighLayer; }
  // Ends the game.
  void CloseStart() override;
};

}  // namespace game
