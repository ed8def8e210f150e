/*
 * Shows how long an order still takes and sells the rest of that time. SetTimeNum keeps its own
 * copy of the order, from which Update sets the price and FinishNow buys; onBought is raised only
 * if ConsumeGemForTime returns true.
 */
#include "game/orders/OrderCountdown.h"

#include "engine/core/Log.h"
#include "game/net/Underway.h"
#include "game/orders/OrderManager.h"
#include "game/production/BuildTimeManager.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(OrderCountdown, View)

void OrderCountdown::SetTimeNum(const ws::UserOrderInfo& order) {
  order_ = order;
  timeLeft->Until(order.finishtime(), [this] { onOver.Raise(); });
  finishBtn->busyWhile = [] { return Underway::Has("resource.time.exchange"); };
  finishBtn->onClick.Set([this] { FinishNow(); });
  Update();
}

void OrderCountdown::Update() {
  const int left = SecondsLeft(order_);
  // The price is set when the seconds change, not in each frame. The start at -1 lets a first
  // value of 0 through as well.
  if (std::exchange(pricedSeconds_, left) != left) costButton->SetCostOf(left);
}

void OrderCountdown::FinishNow() {
  LogInfo("立即完成");
  const int64_t building = GameManager::OrderManager().GetOrderBuildingUid(OrderType(order_.ordertype()));
  if (GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Order, building,
                                                        float(SecondsLeft(order_)), order_.orderid(), 0))
    onBought.Raise();
}

}  // namespace game
