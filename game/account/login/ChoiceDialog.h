// An outside identity belongs to another account, which is signed in now: does the player want to stay there?
// Everything but "yes" leads back to the account before.
#pragma once
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/account/sdk/Defines.h"
#include "game/ui/Dialog.h"

namespace game {

class ChoiceDialog : public UI::Dialog {
 public:
  static void ShowDialog(std::string userId, LoginUser recoverAccount);

  Part<Text> title, textContent;
  Part<Button> sureButton, cancelButton, exitButton;
  FIELDS(title, textContent, sureButton, cancelButton, exitButton)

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
