// The settings' page of help: the terms of service and the privacy policy, in the device's browser, and a
// letter to the makers.
#pragma once
#include "engine/ui/Button.h"
#include "game/ui/Dialog.h"

namespace game {

class SupportSettingDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SupportSettingDialog>(); }

  Part<Button> termsBtn, privacyBtn, contactBtn;
  FIELDS(termsBtn, privacyBtn, contactBtn)

  void ShowStart() override;
};

}  // namespace game
