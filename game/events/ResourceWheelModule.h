// The wheel of resources.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ResourceWheelModule : public BaseModule {
 public:
  ResourceWheelModule() : BaseModule(ModuleType::Farm) {}

  void PushTurnDrawResp(const ws::Resp& resp) {}
  void PushTurntableInfo(const ws::PushTurntableInfos& message) {}
};

}  // namespace game
