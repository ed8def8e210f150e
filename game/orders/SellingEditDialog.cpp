/*
 * Shows one listing of the player's stall, with the choice to advertise it or to take it back for
 * gems. It works on the copy it was opened with, and follows the stall only through
 * RefreshTradingPanel, to close once the goods no longer wait for a buyer. TradeModule sends both
 * requests and keeps the stall's own data.
 */
#include "game/orders/SellingEditDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/orders/TradeModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

VIEW(SellingEditDialog, UI::Dialog)

void SellingEditDialog::ShowStart() {
  const TradingData& listing = dialogContext.tradingData;
  itemIcon->sprite = ItemArt::GetItemSprite(listing.itemId);
  itemName->Set(ItemInfo::GetNameByUnitId(listing.itemId));
  countText->Set(fmt::format("X{}", listing.sellSum));
  priceText->Set(std::to_string(listing.sellPrice));
  expenseIcon->sprite = ItemArt::GetItemSprite(listing.expenseItemId);
  deleteCost->Tell({kDiamondKey, GameManager::TradeModule().GetEventGemCount()});
  deleteGood->onClick.Add([this] { DeleteGood(); });

  advert->SetCountDownTime(false);
  if (TradeModule::CheckIsAdvertiseState(listing.adFinishTime)) advert->ShowRunning(listing.adFinishTime);
  advert->advertise->onChanged.Add([this](bool on) {
    if (on) AddAdvertiseStateBtn();
  });
  // Somebody may buy it while the player looks at it.
  Listen<RefreshTradingPanel>([this, id = listing.slotIndex] {
    const auto slots = GameManager::TradeModule().GetTradingPanelData();
    const auto slot = std::ranges::find(slots, id, &TradingData::slotIndex);
    // Taking the goods back ends here too: TradeModule empties the place and publishes this event,
    // and the dialog closes.
    if (slot == slots.end() || slot->state != TradingItemState::SellingState) Close();
  });
}

void SellingEditDialog::AddAdvertiseStateBtn() {
  TradeModule& market = GameManager::TradeModule();
  market.SendAdOpenInfoReq(dialogContext.tradingData.slotIndex);
  // The same sum that SendAdOpenInfoReq puts into the listing, so the countdown needn't wait for
  // the answer.
  advert->ShowRunning(DateUtil::NewDate() + market.GetEventAdDurationTime());
}

void SellingEditDialog::DeleteGood() {
  const TradeModule& market = GameManager::TradeModule();
  const TradingData& listing = dialogContext.tradingData;
  const int gems = market.GetEventGemCount();
  // Only a check, so that nobody confirms what they can't pay; the gems go in SendGoodsOffInfoReq,
  // after the confirmation.
  if (!MissingResources::IsResourceEnough({{kDiamondKey, gems}})) return;
  // By value, as this dialog may have closed before the confirmation.
  const auto takeBack = [id = listing.slotIndex] { GameManager::TradeModule().SendGoodsOffInfoReq(id); };
  SlotExpansionDialog::ShowDialog({.price = {kDiamondKey, gems},
                                   .onConfirm = takeBack,
                                   .title = LanguageHelper::Text("removed_goods"),
                                   .descText = LanguageHelper::Format(
                                       "removed_goods_desc", gems, ItemInfo::GetNameByUnitId(listing.itemId)),
                                   .icon = ItemArt::GetItemSprite(listing.itemId)});
}

}  // namespace game
