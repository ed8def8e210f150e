// The buffs that the server grants.
#pragma once
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class BuffModule : public BaseModule {
 public:
  BuffModule() : BaseModule(ModuleType::Farm) {}

  void GetPushBuffInfoAll(const ws::PushBuffInfoAll& message) {}
  // Seconds to grow or make the item, with the player's buffs.
  int GetItemProductTime(int itemId) const { return ItemInfo::GetItemBuildTimeById(itemId); }
  int GetBuffBuildTime(int unitId) const { return BuildingInfo::GetBuildTimeById(unitId); }
};

}  // namespace game
