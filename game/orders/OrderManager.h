// The orders of the trading post and the harbor.
#pragma once
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class OrderType { Train = 1, Plane };  // of the harbor and of the trading post

// The server has changed these orders. Published on the event bus.
struct RefreshOrderManagerDataEvent {
  std::vector<const ws::UserOrderInfo*> userOrderInfos;
};

// Pending
class OrderManager : public BaseModule {
 public:
  OrderManager() : BaseModule(ModuleType::Farm) {}

  std::vector<const ws::UserOrderInfo*> GetOrderList(OrderType type) const { return {}; }
  // Its place among the ships, or -1.
  int GetOrderIndexById(int64_t orderId) const { return -1; }
  bool CheckOrderIsCanAskHelp(int64_t orderId) const { return true; }
  // A new level may have opened another slot.
  void CheckOrderUnLockRedPointToSave() {}
  void PushRefreshOrderManagerData(const ws::PushForOrderInfo& message) {}
  void OnPushAllOrderInfo(const ws::PushForOrderInfo& message) {}
  void PushAskFriendHelpOrder(const ws::Resp& resp) {}
  void SetOrderBuildingUid(OrderType type, int64_t uid) {}
  void CheckOrderForRedPoint() {}
};

}  // namespace game
