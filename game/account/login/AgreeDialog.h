// The terms of service and the privacy policy. Whoever accepts them goes on to the sign-in; there is no way
// round them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

class AgreeDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<AgreeDialog>(); }

  Part<Text> title, policyAll, service, policy;
  Part<Button> closeButton, confirmButton;
  FIELDS(title, policyAll, service, policy, closeButton, confirmButton)

  bool IsCanCloseByClickMask() const override { return false; }
  void ShowStart() override;
};

}  // namespace game
