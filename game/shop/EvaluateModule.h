// Asks the player for a rating.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class EvaluateModule : public BaseModule {
 public:
  EvaluateModule() : BaseModule(ModuleType::Farm) {}

  void ShowDialog(const ws::PushRateGuide& message) {}
};

}  // namespace game
