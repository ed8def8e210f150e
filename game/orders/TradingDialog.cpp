#include "game/orders/TradingDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/TradeModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"
#include "game/ui/widgets/KeepPlaces.h"

namespace game {

VIEW(TradingDialog, UI::Dialog)

void TradingDialog::ShowAddDialog(StashType type) {
  const auto slots = GameManager::TradeModule().GetTradingPanelData();
  const auto free = std::ranges::find(slots, TradingItemState::EmptyState, &TradingData::state);
  if (free != slots.end()) AddGoodsDialog::ShowDialog(*free, type);
}

void TradingDialog::ShowStart() {
  Listen<RefreshTradingPanel>([this] { RefreshPanelShow(); });
  RefreshPanelShow();
}

void TradingDialog::RefreshPanelShow() {
  TradeModule& market = GameManager::TradeModule();
  const bool isOwn = dialogContext.tradingType == TradingType::TraingSelf;
  page->SetCurrentState(dialogContext.tradingType);
  const ws::UserInfo owner =
      isOwn ? FriendsDataManager::MyInfo() : GameManager::VisitHomeModule().visitPersonInfo;
  title->Set(LanguageHelper::Format("is_trading_post", owner.nickname()));
  emptyTip->object->SetActive(!isOwn && market.GetTradingOtherData().empty());
  if (isOwn) {
    market.AddTradeSlot();
    std::vector<TradingData> slots = market.GetTradingPanelData();
    KeepPlaces(places_, slots, &TradingData::slotIndex);
    own.Show(slots, [](SelfTradingItem& cell, const TradingData& slot) { cell.RefreshItemData(slot); });
  } else {
    purchases->Set(LanguageHelper::Format("stall_purchases", market.BuyCountText()));
    other.Show(market.GetTradingOtherData(),
               [](OtherTradingItem& cell, const TradingOtherData& slot) { cell.RefreshItemData(slot); });
  }
}

void TradingDialog::Dismiss() {
  Close();
  GuideModule& guide = GameManager::GuideModule();
  if (GameManager::PlayerData().Level() < guide.GetGuideUnlockLevel(GuideTypeAdvertisement) ||
      !guide.IsGuideUnDo(GuideTypeAdvertisement))
    return;
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  guide.PlayGuide(GuideTypeAdvertisement, true);
}

}  // namespace game
