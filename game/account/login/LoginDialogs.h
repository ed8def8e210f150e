// Two small windows about signing in. No player meets them: only the developers' panel opens them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

struct ExitDialogContext {
  std::string UserId;
};

// Asks whether to leave this game for that of another account, which is the stored one.
class ExitDialog : public UI::DialogWith<ExitDialogContext> {
 public:
  static void ShowDialog(std::string userId) { UI::Show<ExitDialog>({std::move(userId)}); }

  Part<Text> question;
  Part<Button> sureButton;
  FIELDS(question, sureButton)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
};

// Names the ways to sign in. Each of them only closes it.
class LoginDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<LoginDialog>(); }
};

}  // namespace game
