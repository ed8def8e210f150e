// The warehouses: how much they hold, the temporary store and the stored buildings.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class StashModule : public BaseModule {
 public:
  StashModule() : BaseModule(ModuleType::Farm) {}

  void OnPushForUserResourceChange(const ws::UserResourceChange& message) {}
  void OnPushUnitLockListChange(const ws::PushUnitLockListChange& message) {}
  void InitTakeInBuildData(const ws::PushForUserUnitStoreChange& message) {}
  void GetPushTmpStoreInfo(const ws::PushTmpStoreInfo& message) {}
  void GetPushMaterialInfo(const ws::PushMaterialInfo& message) {}
};

}  // namespace game
