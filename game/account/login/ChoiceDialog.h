// An outside identity belongs to another account, which is signed in now: does the player want to stay there?
// Everything but "yes" leads back to the account before.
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
  void CloseStart() override;
  // Signs in again, with the account that was found.
  void OnClickConfirm();

 private:
  void OnClickNo();

  bool bindConfirm_ = false;
};

}  // namespace game
