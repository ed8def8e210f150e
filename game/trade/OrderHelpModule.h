// Help among friends for orders.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class OrderHelpModule : public BaseModule {
 public:
  // Passes the same ModuleType::Farm as OrderManager does, so that value alone does not tell the
  // two modules apart.
  OrderHelpModule() : BaseModule(ModuleType::Farm) {}

  void PushFriendHelpGiftCount(const ws::AskFriendHelpGiftCount& message) {}
  void PushHelpFriendOrder(const ws::Resp& resp) {}
  void SetOrderHelpNumberConfig(int harborCount, int tradingCount) {}
};

}  // namespace game
