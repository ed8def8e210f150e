// What the player has: counts of items, currencies, level and experience.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NewPlayerData : public BaseModule {
 public:
  NewPlayerData() : BaseModule(ModuleType::Common) {}

  int Level() const { return 1; }
  void SetItems(const Repeated<ws::CommonItem>& items) {}
  void SetTakeInConfig(int decorationDiscount, const Repeated<ws::ItemToGold>& itemToGoldList) {}
  void InitUserAvatarSpriteDic() {}
};

}  // namespace game
