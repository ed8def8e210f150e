// An outside identity belongs to another account: does the player want to go on there? Until they say "yes",
// this device remembers the account before, also when the game ends meanwhile.
#pragma once
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/account/sdk/Defines.h"
#include "game/ui/Dialog.h"

namespace game {

struct ChoiceDialogContext {
  std::string userId;  // of the account that was found
  LoginUser recoverAccount;
};

class ChoiceDialog : public UI::DialogWith<ChoiceDialogContext> {
 public:
  static void ShowDialog(std::string userId, LoginUser recoverAccount) {
    UI::Show<ChoiceDialog>({std::move(userId), std::move(recoverAccount)});
  }

  Part<Text> title, textContent;
  Part<Button> sureButton, cancelButton;
  FIELDS(title, textContent, sureButton, cancelButton)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
  // Signs in again, with the account that was found.
  void OnClickConfirm();

 private:
  void OnClickNo();

  LoginUser found_;
};

}  // namespace game
