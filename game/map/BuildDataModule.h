// Requests and replies about the buildings of the home map.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class BuildDataModule : public BaseModule {
 public:
  BuildDataModule() : BaseModule(ModuleType::Common) {}

  void ProductInfoUpdate(const ws::PushProductUpdateInfo& message) {}
  void PushMultiOperateUnitResp(const ws::MultiOperateUnitResp& message) {}
  void GetBuildingUpdate(const ws::BuildingUpdate& message) {}
  // Asks the server for the player's whole state.
  void GetUserAssetRespData() {}
};

}  // namespace game
