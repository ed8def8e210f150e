#include "game/orders/ConfirmCostDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ConfirmCostDialog, UI::Dialog, "ConfirmCostDialog")

void ConfirmCostDialog::ShowStart() {
  gemNum->Set(HeldOfNeeded(GameManager::PlayerData().Diamond(), dialogContext.refreshCost));
  costBtn->onClick.Add([this] { OnClickConfirm(); });
}

void ConfirmCostDialog::OnClickConfirm() {
  const auto [orderId, indexSlot, cost] = dialogContext;
  Close();
  if (const int missing = GameManager::PlayerData().DifferNumByIdAndNum(kDiamondKey, cost); missing > 0)
    return JumpStoreDialog::ShowDialog(ShopItemType::Gem, missing);
  GameManager::TrainWindowModule().SendRefreshOrderSlotToSever(orderId, indexSlot);
  EventTipMessage::ShowTipMessage(LanguageHelper::Text("order_change_success"));
}

}  // namespace game
