/*
 * Shows one place of the player's stall and turns a tap on it into the action its state calls for.
 * RefreshItemData keeps a copy of the place, and Click and the methods behind it work from that
 * copy. What the server must hear goes through TradeModule, for an unlocking only after the player
 * has confirmed the price.
 */
#include "game/orders/SelfTradingItem.h"

#include "game/items/SlotExpansionDialog.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/SellingEditDialog.h"
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(SelfTradingItem, View)

namespace {

using enum TradingItemState;

}  // namespace

void SelfTradingItem::Awake() {
  onClickButton->onClick.Add([this] { Click(); });
}

void SelfTradingItem::RefreshItemData(const TradingData& slot) {
  tradingData_ = slot;
  look->SetCurrentState(slot.state);
  onClickButton->SetAbout(slot.state);
  itemIcon->sprite = ItemArt::GetItemSprite(slot.itemId);
  itemIconImage->sprite = ItemArt::GetItemSprite(slot.expenseItemId);
  sellSumText->Set(fmt::format("X{}", slot.sellSum));
  sellPriceText->Set(std::to_string(slot.sellPrice));
  patronNameText->Set(slot.patronName);
  // An advert that has run out, or whose goods are sold, shows no mark.
  advertiseState->SetActive(slot.state == SellingState &&
                            TradeModule::CheckIsAdvertiseState(slot.adFinishTime));
  if (slot.state == UnLockState) {
    const TradingSlot* next = GameManager::TradeModule().NextSlot();
    // Null when the price table has no entry for another place; the button is then dead and shows
    // no price.
    onClickButton->interactable = next;
    unLockCostText->Set(next ? std::to_string(next->costList.front().num) : "");
  } else {
    // The same item may have shown a place without a price before.
    onClickButton->interactable = true;
  }
  TaskModule& tasks = GameManager::TaskModule();
  if ((slot.state == EmptyState || slot.state == SoldState) && tasks.IsTask(0)) tasks.AddArrow(*object);
}

void SelfTradingItem::Click() {
  switch (tradingData_.state) {
    case EmptyState:
      return ShowAddGoodsDialog();
    case SellingState:
      return SellingEditDialog::ShowDialog(tradingData_);
    case SoldState:
      return CashIn();
    case UnLockState:
      return Unlock();
  }
}

bool SelfTradingItem::HasGoods() {
  const StashModule& stash = GameManager::StashModule();
  return stash.IsStashHaveItem(StashType::Crop) || stash.IsStashHaveItem(StashType::Product) ||
         stash.GetTemporarilyAllItemNum() > 0;
}

void SelfTradingItem::ShowAddGoodsDialog() {
  if (!HasGoods()) return Toast("out_of_stock");
  AddGoodsDialog::ShowDialog(tradingData_, StashType::Product);
}

void SelfTradingItem::CashIn() {
  // Read first, so that the request names this place even if paying the player refreshes the item.
  const int slot = tradingData_.slotIndex;
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{kCoinKey, tradingData_.sellPrice}}, .startObject = onClickButton->object});
  GameManager::TradeModule().SendGetPriceGoodInfoReq(slot);
}

void SelfTradingItem::Unlock() {
  const TradingSlot* next = GameManager::TradeModule().NextSlot();
  if (!next) return;
  // Holds the number and not the item, which may be gone or show another place by the time the
  // player confirms. The price is taken in SendUnlockGoodInfoReq, not here.
  const auto buy = [id = tradingData_.slotIndex] { GameManager::TradeModule().SendUnlockGoodInfoReq(id); };
  SlotExpansionDialog::ShowDialog({.price = next->costList.front(), .onConfirm = buy});
}

}  // namespace game
