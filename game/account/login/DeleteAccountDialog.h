// Deletes the account for good, in two steps: the player types its id, and then confirms once more.
#pragma once
#include <string>

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"

namespace game {

class DeleteAccountDialog : public UI::DialogWith<std::string> {
 public:
  static void ShowDialog(std::string userId) { UI::Show<DeleteAccountDialog>(std::move(userId)); }

  Part<Text> title, textContent1, textContent2;
  // Only in the first step.
  OptPart<Text> textContentId;
  OptPart<InputField> inputField;
  Part<Button> sureButton;
  Part<CloseButton> cancelButton;
  FIELDS(title, textContent1, textContent2, textContentId, inputField, sureButton, cancelButton)

  void ShowStart() override;

 protected:
  virtual void OnClickConfirm();
};

class DeleteAccountComfirmDialog : public DeleteAccountDialog {
 protected:
  void OnClickConfirm() override;
};

}  // namespace game
