/*
 * Shows the goods and the gems they cost, then closes and runs the caller's action on a tap.
 */
#include "game/shop/OnSureBuyAssetDialog.h"
#include "game/ui/Dialog.h"

namespace game {

VIEW(OnSureBuyAssetDialog, UI::Dialog, "Shop/OnSureBuyAssetDialog")

void OnSureBuyAssetDialog::ShowStart() {
  goods->SetRewardItemInfo(dialogContext.goods.id, dialogContext.goods.num);
  confirmBtn->text = std::to_string(dialogContext.gems);
  // Calling an empty std::function throws, hence the test.
  confirmBtn->onClick.Add([this, action = dialogContext.onConfirm] {
    Close();
    if (action) action();
  });
}

}  // namespace game
