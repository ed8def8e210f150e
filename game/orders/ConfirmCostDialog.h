// For developers only, behind their panel: other goods in one crate of a ship, for gems.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/ui/Dialog.h"

namespace game {

struct ConfirmCostDialogContext {
  int64_t orderId = 0;
  int indexSlot = 0;
  int refreshCost = 0;
};

class ConfirmCostDialog : public UI::DialogWith<ConfirmCostDialogContext> {
 public:
  static void ShowDialog(int64_t orderId, int indexSlot, int refreshCost) {
    UI::Show<ConfirmCostDialog>({orderId, indexSlot, refreshCost});
  }

  Part<Text> gemNum;
  Part<Button> costBtn;
  FIELDS(gemNum, costBtn)

  void ShowStart() override;

 private:
  void OnClickConfirm();
};

}  // namespace game
