// Production timing: when a slot is done, and what it costs to finish it at once.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class BuildTimeManager : public BaseModule {
 public:
  BuildTimeManager() : BaseModule(ModuleType::Common) {}

  void GetPushUserProductInfoList(const ws::PushUserProductInfoList& message) {}
  void PushUserProductInfo(const ws::Resp& resp) {}
  void AcceptMultiMakeProductResp(const ws::MultiMakeProductResp& message) {}
  void CheckSoilHarvestPlantAnim() {}
  void InitUpdateAllFactoryBubble() {}
};

}  // namespace game
