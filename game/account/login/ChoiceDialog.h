// An outside identity belongs to another account: does the player want to go on there? Only their "yes"
// stores that account on this device.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/account/sdk/Defines.h"
#include "game/ui/Dialog.h"

namespace game {

struct ChoiceDialogContext {
  LoginUser found;
};

class ChoiceDialog : public UI::DialogWith<ChoiceDialogContext> {
 public:
  static void ShowDialog(LoginUser found) { UI::Show<ChoiceDialog>({std::move(found)}); }

  Part<Text> title, textContent;
  Part<Button> sureButton, cancelButton;
  FIELDS(title, textContent, sureButton, cancelButton)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
  // Signs in again, with the account that was found.
  void OnClickConfirm();

 private:
  void OnClickNo();
};

}  // namespace game
