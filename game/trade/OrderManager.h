// The orders of the trading post and the harbor.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class OrderManager : public BaseModule {
 public:
  OrderManager() : BaseModule(ModuleType::Farm) {}

  void PushRefreshOrderManagerData(const ws::PushForOrderInfo& message) {}
  void OnPushAllOrderInfo(const ws::PushForOrderInfo& message) {}
  void PushAskFriendHelpOrder(const ws::Resp& resp) {}
};

}  // namespace game
