/*
 * Asks for gems before the goods in a crate are changed. ShowStart shows the gems held against the
 * cost, and OnClickConfirm pays and sends the request.
 */
#include "game/orders/ConfirmCostDialog.h"

#include "game/items/ItemCells.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ConfirmCostDialog, UI::Dialog)

void ConfirmCostDialog::ShowStart() {
  gemNum->Set(HeldOfNeeded(GameManager::PlayerData().Diamond(), dialogContext.refreshCost));
  costBtn->onClick.Add([this] { OnClickConfirm(); });
}

void ConfirmCostDialog::OnClickConfirm() {
  // Copied out first, so that nothing below depends on the closed dialog.
  const auto [orderId, indexSlot, cost] = dialogContext;
  Close();
  if (!MissingResources::Pay({{kDiamondKey, cost}})) return;
  GameManager::TrainWindowModule().SendRefreshOrderSlotToSever(orderId, indexSlot);
  Toast("order_change_success");
}

}  // namespace game
