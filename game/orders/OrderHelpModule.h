// Help among friends for orders.
#pragma once
#include <string>
#include <utility>

#include "game/orders/OrderManager.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class OrderHelpModule : public BaseModule {
 public:
  OrderHelpModule() : BaseModule(ModuleType::Farm) {}

  void PushFriendHelpGiftCount(const ws::AskFriendHelpGiftCount& message) {}
  // How often the player may still ask for help in the harbor, and the same as "left/all".
  std::pair<int, std::string> GetHarborHelpNumber() const { return {0, "0/0"}; }
  void SendAskFriendHelpOrder(int64_t orderId, int slotId, OrderType orderType) {}
  void PushHelpFriendOrder(const ws::Resp& resp) {}
  void SetOrderHelpNumberConfig(int harborCount, int tradingCount) {}
};

}  // namespace game
