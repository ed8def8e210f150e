// The wheel of resources.
#pragma once
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ResourceWheelModule : public BaseModule {
 public:
  ResourceWheelModule() : BaseModule(ModuleType::Farm) {}

  void PushTurnDrawResp(const ws::Resp& resp) {}
  void PushTurntableInfo(const ws::PushTurntableInfos& message) {}
  // The wheels that the server has announced, what each gives, and until when in Unix seconds.
  std::vector<int> GetTurnTypes() const { return {}; }
  std::vector<ItemConf> GetTurnTableReward(int turnType) const { return {}; }
  int64_t GetTurnTableEndTime(int turnType) const { return 0; }
};

}  // namespace game
