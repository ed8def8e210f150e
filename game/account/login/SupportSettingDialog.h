// Leads to the terms of service and the privacy policy, in the device's browser.
#pragma once
#include "engine/ui/Button.h"
#include "game/ui/Dialog.h"

namespace game {

class SupportSettingDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<SupportSettingDialog>(); }

  Part<Button> termsBtn, privacyBtn;
  FIELDS(termsBtn, privacyBtn)

  void ShowStart() override;
};

}  // namespace game
