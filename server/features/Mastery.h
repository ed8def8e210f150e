// Mastery of crops and products: who has collected enough of one raises its level, and then gets more of it
// now and again.
#pragma once
#include "game/config/records/ItemConfig.h"
#include "server/Realm.h"

namespace server {

struct Mastery {
  struct Skill {
    int count = 0, level = 1;
    int luck = 0;  // percent that have added up towards the next bonus
    FIELDS(count, level, luck)
  };
  std::map<int, Skill> byItem;
  FIELDS(byItem)
};

// For a product that is begun now: how many times more it yields. Chances add up, so that a chance of 10 % is
// every tenth.
int DrawBonusYield(Player& player, const game::ItemConfData& item, bool isCrop);

}  // namespace server
