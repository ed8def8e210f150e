// The planting and production windows and what they send.
#pragma once
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ProductModule : public BaseModule {
 public:
  ProductModule() : BaseModule(ModuleType::Farm) {}

  void PushUnlockProductSlotResp(const ws::UnlockProductSlotResp& message) {}
  void PushUserTradeBuy(const ws::Resp& resp) {}
  // How the planting button's slider answers: minimum, maximum, sensitivity, distance.
  std::vector<float> plantSliderConfig;
};

}  // namespace game
