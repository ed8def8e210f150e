// Ties the account to an e-mail address, proved by a code that is sent there. An address that has an island
// already leads to that one, if the player wants.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct EmailDialogContext {
  std::function<void()> onCloseAction;
};

class EmailDialog : public UI::DialogWith<EmailDialogContext> {
 public:
  Part<InputField> address, code;
  Part<Button> sendButton;
  Part<AnimatedButton> confirmButton;
  Part<Text> status;
  FIELDS(address, code, sendButton, confirmButton, status)

  // What was typed isn't lost to a stray tap.
  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;

 private:
  static Task<> SendCode(Ref<EmailDialog> dialog, std::string to);
  static Task<> Bind(Ref<EmailDialog> dialog, std::string to, std::string code);
  // Ends the wait for the service. A code can be typed only after one was sent.
  void Report(Phrase news, std::string codeSentTo = "");

  std::string codeSentTo_;
};

}  // namespace game
