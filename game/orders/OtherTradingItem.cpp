/*
 * Shows one offer of another player's stall and buys it. RefreshItemData keeps a copy of the
 * offer, in which the state may become locked, and Buy works from that copy, so it has to be
 * filled before a click. A purchase passes the daily or other limit on their number, then the
 * price, then the space in the stash, and the first of these that stops it ends the attempt before
 * a request is sent.
 */
#include "game/orders/OtherTradingItem.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/net/Underway.h"
#include "game/orders/TradeModule.h"
#include "game/player/MissingResources.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(OtherTradingItem, View)

void OtherTradingItem::Awake() {
  buyButton->onClick.Add([this] { Buy(); });
  // The name holds no slot, so one purchase underway keeps the buttons of the other places busy as
  // well.
  buyButton->busyWhile = [] { return Underway::Has("trade.buy.permit.cnt"); };
}

void OtherTradingItem::RefreshItemData(const TradingOtherData& slot) {
  using enum OtherTradingItemState;
  tradingOtherData_ = slot;
  const int level = LevelInfo::GetItemUnLockLevelById(slot.itemId);
  // An empty place has nothing to unlock, and an item with level 0 isn't locked by level. An item
  // of level 12 that isn't unlocked yet turns a Purchasable offer into LockState.
  const bool isLocked = slot.state != EmptyState && level > 0 && !LevelInfo::IsUnLock(slot.itemId);
  if (isLocked) tradingOtherData_.state = LockState;
  look->SetCurrentState(tradingOtherData_.state);
  // Reads the copy, not the slot, because the lock above is set there alone.
  buyButton->interactable = tradingOtherData_.state == Purchasable;
  itemIconImage->sprite = ItemArt::GetItemSprite(slot.itemId);
  expenseImage->sprite = ItemArt::GetItemSprite(slot.expenseItemId);
  itemCountText->Set(fmt::format("X{}", slot.sellSum));
  priceCountText->Set(std::to_string(slot.sellPrice));
  lockLvText->Set(LanguageHelper::Format("unlock_lv", level));
}

void OtherTradingItem::Buy() {
  const TradingOtherData& goods = tradingOtherData_;
  // Comes first, so that nobody is asked for coins or space for a purchase that the limit forbids.
  if (GameManager::TradeModule().IsBuyLimitReached()) return OfferMorePurchases();
  // The price is for the whole lot: it isn't multiplied by sellSum.
  if (!MissingResources::IsResourceEnough({{goods.expenseItemId, goods.sellPrice}})) return;
  const StashType stash = GetItemStashType(goods.itemId);
  // Fish skip the check for space. The dialog is reached only when the goods don't fit, and the
  // purchase still goes on if it returns false.
  if (stash != StashType::Fish && !GameManager::StashModule().IsStashCanPlace(goods.sellSum, stash) &&
      StashFullDialog::ShowDialog(stash))
    return;
  GameManager::TradeModule().SendBuyPlayerGoodsInfoReq(goods.slotIndex);
}

void OtherTradingItem::OfferMorePurchases() {
  // Read once, so that the price and the description name the same amount.
  const int gems = GameManager::TradeModule().GetBuyCountPrice();
  SlotExpansionDialog::ShowDialog({.price = {kDiamondKey, gems},
                                   .onConfirm = [] { GameManager::TradeModule().SendAddBuyCount(); },
                                   .title = LanguageHelper::Text("Purchase_frequency"),
                                   .descText = LanguageHelper::Format("Purchase_frequency_desc", gems),
                                   .icon = "Icon_Tradingpost_Purchase"});
}

}  // namespace game
