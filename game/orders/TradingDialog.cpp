/*
 * Fills the stall window from what TradeModule holds, for the player's own stall or a visited one.
 * ShowStart draws it once and again whenever RefreshTradingPanel is published, and Refresh takes
 * the same path through RefreshPanelShow. The dialog keeps no listings itself: each pass reads the
 * stall anew and hands it to one of the two lists.
 */
#include "game/orders/TradingDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/TradeModule.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(TradingDialog, UI::Dialog)

void TradingDialog::ShowAddDialog(StashType type) {
  const auto slots = GameManager::TradeModule().GetTradingPanelData();
  // The first empty place in the order of the panel; with none left, no dialog opens.
  const auto free = std::ranges::find(slots, TradingItemState::EmptyState, &TradingData::state);
  if (free != slots.end()) AddGoodsDialog::ShowDialog(*free, type);
}

void TradingDialog::ShowStart() {
  Listen<RefreshTradingPanel>([this] { RefreshPanelShow(); });
  RefreshPanelShow();
  if (dialogContext.tradingType == TradingType::TraingSelf)
    GameManager::NewGuideModule().TriggerUiGuide(GuideTypeAdvertisement);
}

void TradingDialog::RefreshPanelShow() {
  const bool isOwn = dialogContext.tradingType == TradingType::TraingSelf;
  page->SetCurrentState(dialogContext.tradingType);
  const ws::UserInfo owner =
      isOwn ? FriendsDataManager::MyInfo() : GameManager::VisitHomeModule().visitPersonInfo;
  title->Set(LanguageHelper::Format("is_trading_post", NicknameOf(owner)));
  isOwn ? ShowOwnStall() : ShowVisitedStall();
}

void TradingDialog::ShowOwnStall() {
  TradeModule& market = GameManager::TradeModule();
  // Comes before the listing is read, so that the place for sale is already in it.
  market.AddTradeSlot();
  emptyTip->object->SetActive(false);
  own.Show(market.GetTradingPanelData(), &TradingData::slotIndex,
           [](SelfTradingItem& cell, const TradingData& slot) { cell.RefreshItemData(slot); });
}

void TradingDialog::ShowVisitedStall() {
  const TradeModule& market = GameManager::TradeModule();
  // The owner may put something else in a slot.
  const auto goodsIn = [](const TradingOtherData& slot) {
    // The place's number alone would stay the same after a change of goods. With all four values,
    // place 2 with 5 pieces and place 2 with 8 have different keys.
    return std::array{slot.slotIndex, slot.itemId, slot.sellSum, slot.sellPrice};
  };
  const std::vector<TradingOtherData> goods = market.GetTradingOtherData();
  emptyTip->object->SetActive(goods.empty());
  purchases->Set(LanguageHelper::Format("stall_purchases", market.BuyCountText()));
  other.Show(goods, goodsIn,
             [](OtherTradingItem& cell, const TradingOtherData& slot) { cell.RefreshItemData(slot); });
}

}  // namespace game
