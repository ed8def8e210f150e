/*
 * Lists the adverts of other players and renews them. ShowStart draws what TradeModule has and
 * asks for a list if there is none; an AdvertDataRef then leads to RefreshData with the new
 * waiting time. The refresh button asks in the same way, but with true.
 */
#include "game/orders/AdvertiseDialog.h"

#include "game/base/kits/TimeKit.h"
#include "game/net/Underway.h"
#include "game/orders/TradeModule.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {

VIEW(AdvertiseDialog, UI::Dialog)

void AdvertiseDialog::Awake() {
  refresh->onClick.Add([] { GameManager::TradeModule().SendRefreshAdvertiseData(true); });
  refresh->busyWhile = [] { return Underway::Has("trade.world"); };
  refreshTime->format = TimeKit::TimeFormatInMinSec;
}

void AdvertiseDialog::ShowStart() {
  const TradeModule& market = GameManager::TradeModule();
  Listen<AdvertDataRef>([this] { RefreshData(GameManager::TradeModule().GetEventSendTime()); });
  if (market.GetTradeAdvertiseDatas().empty()) GameManager::TradeModule().SendRefreshAdvertiseData(false);
  RefreshData(market.GetSendTime());
}

void AdvertiseDialog::RefreshData(int seconds) {
  TradeModule& market = GameManager::TradeModule();
  if (const std::vector<AdvertisingData>& all = market.GetTradeAdvertiseDatas(); !all.empty())
    adverts.Show(all, &AdvertisingData::slotIndex,
                 [](AdvertItem& cell, const AdvertisingData& advert) { cell.RefreshData(advert); });
  // While the request is underway an empty list isn't called empty yet.
  emptyTip->object->SetActive(adverts->Count() == 0 && !Underway::Has("trade.world"));
  refreshCost->SetCost({market.Cost().itemid(), Low32(market.Cost().itemcnt())});
  refreshCost->costIconImage->object->SetActive(market.Cost().itemcnt() > 0);

  // Time is up, so a new list is asked for and no countdown starts. Its answer comes back here
  // through the event.
  if (seconds < 1) return market.SendRefreshAdvertiseData(false);
  market.SetSendTime(seconds);
  refreshTime->Until(DateUtil::NewDate() + seconds);
}

}  // namespace game
