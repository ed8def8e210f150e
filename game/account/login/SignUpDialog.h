// Signs a player up: finds out who plays while the device remembers nobody. There is nothing to see of it.
#pragma once
#include <functional>
#include <string>

#include "engine/core/Signal.h"
#include "game/ui/Dialog.h"

namespace game {

class SignUpDialog : public UI::DialogWith<std::function<void(std::string, std::string)>> {
 public:
  // Calls back with the user id and the token, and closes.
  static void ShowDialog(Context signUp) { UI::Show<SignUpDialog>(std::move(signUp)); }

  bool IsCanCloseByClickMask() const override { return false; }
  bool IfOpenShowDialogMask() const override { return false; }
  void Start() override;

 private:
  void LoginWithToken();
};

}  // namespace game
