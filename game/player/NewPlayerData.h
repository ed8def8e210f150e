// What the player has: counts of items, currencies, level and experience.
#pragma once
#include <string>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NewPlayerData : public BaseModule {
 public:
  NewPlayerData() : BaseModule(ModuleType::Common) {}

  int Level() const { return 1; }
  int Coin() const { return 0; }
  int Diamond() const { return 0; }
  int Exp() const { return 0; }
  int Population() const { return 0; }
  int GoldenPassScore() const { return 0; }
  int Crystal() const { return 0; }
  int Clover() const { return 0; }
  int CurrencyTypeMaterialCoin() const { return 0; }
  int Vitality() const { return 0; }
  // The picture of an item.
  std::string GetItemSpritePath(int itemId) const { return ""; }
  void SetItems(const Repeated<ws::CommonItem>& items) {}
  void SetTakeInConfig(int decorationDiscount, const Repeated<ws::ItemToGold>& itemToGoldList) {}
  void InitUserAvatarSpriteDic() {}
};

}  // namespace game
