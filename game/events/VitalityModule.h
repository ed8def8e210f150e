// The life tree.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class VitalityModule : public BaseModule {
 public:
  VitalityModule() : BaseModule(ModuleType::Farm) {}

  void EventPushLifeInfo(const ws::LifeInfo& message) {}
};

}  // namespace game
