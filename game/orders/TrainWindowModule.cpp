/*
 * Sends the harbor's requests, keeps the refresh times that the server pushes, and sees departing
 * ships off. RunShip sets the model sailing and queues the reward; ShowRewardDialogs then works
 * through departures_ one card at a time. The queue also tells whether that loop is running, so an
 * entry must stay in it until its card has been shown.
 */
#include "game/orders/TrainWindowModule.h"

#include "engine/core/EventBus.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/OrderManager.h"
#include "game/orders/RewardCardDialog.h"
#include "game/orders/TrainVisibilityController.h"
#include "game/protocol/game/orders.pb.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/UIModule.h"

namespace game {

// --- The server ---

void TrainWindowModule::SendRefreshOrderSlotToSever(int64_t orderId, int slotId) {
  WebsocketClient::SendEvent("order.slot.refresh",
                             ws::RefreshOrderSlotReq({.orderid = orderId, .slotid = slotId}));
}

void TrainWindowModule::SendEnterHarborOrderPageToSever(int64_t orderId) {
  WebsocketClient::SendEvent("order.harbor.enter", ws::EnterHarborOrderPageReq({.orderid = orderId}));
}

void TrainWindowModule::OnPushHarborOrderRefreshTime(const ws::PushHarborOrderRefreshTime& message) {
  PushRefreshRewardCountTimeEvent event;
  for (const ws::OrderRefreshTime& time : message.orderrefreshlist())
    event.orderRefreshTime[time.orderid()] = orderRefreshTimeDic_[time.orderid()] = Low32(time.refreshtime());
  Publish(event);
}

int TrainWindowModule::GetHarborRefreshTime(int64_t orderId) const {
  // 0 stands for an order whose time the server hasn't sent.
  return orderRefreshTimeDic_.contains(orderId) ? orderRefreshTimeDic_.at(orderId) : 0;
}

// --- A ship leaves ---

TrainVisibilityController* TrainWindowModule::GetTrainVisibilityController() const {
  const auto* harbor = Run::Get<BuildDataManager>().GetConstruction(
      GameManager::OrderManager().GetOrderBuildingUid(OrderType::Train));
  return harbor ? harbor->object->Get<TrainVisibilityController>() : nullptr;
}

void TrainWindowModule::RunShip(const ws::UserOrderInfo& ship, std::function<void()> action) {
  // The controller numbers its ships as the orders are listed, so the order's index finds the
  // ship. Without a harbor the reward is still queued.
  if (TrainVisibilityController* ships = GetTrainVisibilityController())
    ships->RunShip(GameManager::OrderManager().GetOrderIndexById(ship.orderid()));
  departures_.push_back(
      {ship.orderid(), ToItemConfs(ship.rewardslot()), Run::Get<Situation>().IsInGuide(), std::move(action)});
  // A size of 1 means that the queue was empty and no loop runs. A second ship that leaves while
  // the first card waits makes it 2, and the running loop takes that one too.
  if (departures_.size() == 1) Forget(ShowRewardDialogs(session_.Token()));
}

Task<> TrainWindowModule::ShowRewardDialogs(std::stop_token stop) {
  // A level-up or an earlier card must be closed first, so that rewards don't cover each other.
  const auto isTableFree = [&ui = GameManager::UIModule()] {
    return !ui.IsDialogOpen("UpgradeLevelDialog") && !ui.IsDialogOpen("RewardCardDialog");
  };
  // The entry is removed only after its card is shown; removed earlier, it would let RunShip start
  // a second loop.
  for (; IsAnim(); departures_.pop_front()) {
    co_await Delay(1, stop);
    co_await WaitUntil(isTableFree, stop);
    RewardCardDialog::ShowDialog(departures_.front());
  }
}

}  // namespace game
