// For developers: another server, or another account, without a new build.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/EditorOption.h"

namespace game {

class ReLoginDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<ReLoginDialog>(); }

  Part<EditorOptionGroup> ipDropdown;
  std::array<Part<EditorOption>, 3> address;  // of each environment
  Part<Text> ipText;                          // the chosen one
  Part<InputField> ipOnline, ipChat, ipChatSuffix;
  Part<Button> changeIp, changeIpChat, changeIpChatSuffix, changeAllConfig, confirmButton;
  Part<Toggle> showChangeLogin;
  Part<Object> changeLoginPanel;
  Part<InputField> userIdInput, tokenInput;
  Part<Button> changeLoginAccount;
  FIELDS(ipDropdown, address, ipText, ipOnline, ipChat, ipChatSuffix, changeIp, changeIpChat,
         changeIpChatSuffix, changeAllConfig, confirmButton, showChangeLogin, changeLoginPanel, userIdInput,
         tokenInput, changeLoginAccount)

  void ShowStart() override;
  bool IsCanCloseByClickMask() const override { return false; }

 private:
  void ShowAddress(const std::string& address);
  // The current environment's value and the developers' one, in turn.
  const std::string& Next(const std::string& current, const std::string& developers);
  void ChangeAllConfig();
  void ShowChangLoginPanel(bool isOn);
  void ChangeLoginAccount();
  void OnClickConfirm();

  int currentIndex_ = 0;
  int currentConfigType_ = -1;
};

}  // namespace game
