// The window of the harbor's ships.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class TrainWindowModule : public BaseModule {
 public:
  TrainWindowModule() : BaseModule(ModuleType::Farm) {}

  void OnPushHarborOrderRefreshTime(const ws::PushHarborOrderRefreshTime& message) {}
  int refreshCost = 0;
  bool isAnim = false;  // the cards of an order wait to be shown
};

}  // namespace game
