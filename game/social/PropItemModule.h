// Props that defend crops.
#pragma once
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/world/VisitedIsland.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class PropItemModule : public BaseModule {
 public:
  PropItemModule() : BaseModule(ModuleType::Common) {}

  void OnGameStealDefenseChange(const ws::MultiOperateUnitResp& message) {}
  Task<> LoadAllCropStealProp(std::stop_token stop) { return {}; }
  Task<> LoadCropStealProp(const ws::GetFriendAssetResp& island, PlotsByUid plots, std::stop_token stop) {
    return {};
  }
};

}  // namespace game
