// The warehouses: how much they hold, the temporary store and the stored buildings.
#pragma once
#include "game/config/ItemConf.h"
#include "game/player/StashType.h"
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
  bool IsStashCanPlace(int count, StashType type) const { return true; }
  // Once a frame: goods in the temporary store rot.
  void TemporarilyUpdate() {}
  void AddTemporarilyItems(const std::vector<ItemConf>& items) {}
  int GetTemporarilyAllItemNum() const { return 0; }
  int GetCurLevelMaxCapacity(StashType type) const { return 1000; }
  // How much more there is room for.
  int IsStashMargin(StashType type) const { return 1000; }
};

}  // namespace game
