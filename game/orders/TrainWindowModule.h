// What the harbor's window, its ships on the island and their reward cards share.
#pragma once
#include <deque>
#include <functional>
#include <map>

#include "engine/core/Signal.h"
#include "engine/core/Task.h"
#include "game/orders/Orders.h"
#include "game/shell/BaseModule.h"

namespace game {

class TrainVisibilityController;

// Published on the event bus.
struct PushRefreshRewardCountTimeEvent {
  std::map<int64_t, int> orderRefreshTime;  // of one push, by order
};

// A ship that has left, and whose cards wait to be turned.
struct RewardCardDialogContext {
  int64_t orderId = 0;
  std::vector<ItemConf> rewards;
  bool isGuide = false;  // a tutorial was running
  std::function<void()> onCloseAction;
};

class TrainWindowModule : public BaseModule {
 public:
  TrainWindowModule() : BaseModule(ModuleType::Farm) {}

  // --- The server ---

  int refreshCost = 0;  // gems for other goods in a crate
  void SendRefreshOrderSlotToSever(int64_t orderId, int slotId);
  void SendEnterHarborOrderPageToSever(int64_t orderId);
  void OnPushHarborOrderRefreshTime(const ws::PushHarborOrderRefreshTime& message);
  // 0 when the server has named none.
  int GetHarborRefreshTime(int64_t orderId) const;

  // --- A ship leaves ---

  // Of the player's own harbor; null while that doesn't stand.
  TrainVisibilityController* GetTrainVisibilityController() const;
  // Its cards come a second later, or once the window of a new level and the cards of others are gone.
  // `action` runs when they are turned.
  void RunShip(const ws::UserOrderInfo& ship, std::function<void()> action);
  // The cards of a ship wait to be shown.
  bool IsAnim() const { return !departures_.empty(); }

 private:
  Task<> ShowRewardDialogs(std::stop_token stop);

  std::deque<RewardCardDialogContext> departures_;  // whose cards wait
  std::map<int64_t, int> orderRefreshTimeDic_;
};

}  // namespace game
