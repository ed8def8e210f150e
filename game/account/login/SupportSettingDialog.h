// Leads to the terms of service and the privacy policy, in the device's browser.
#pragma once
#include "engine/ui/Button.h"
#include "game/ui/Dialog.h"

namespace game {

class SupportSettingDialog : public UI::Dialog {
 public:
  static void ShowDialog();

  Part<Button> termsBtn, privacyBtn, closeBtn;
  FIELDS(termsBtn, privacyBtn, closeBtn)

  void ShowStart() override;
};

}  // namespace game
