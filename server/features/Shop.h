// What the shop brings up by itself: offers that end, and the question for a rating.
#pragma once
#include <map>
#include <string>

#include "server/Calendar.h"
#include "server/features/Items.h"

namespace server {

struct TimedOffers {
  struct Panel {
    Moment endTime = 0;
    std::map<int, int> bought;  // by goods id
    FIELDS(endTime, bought)
  };
  std::map<int, Panel> panels;  // the latest of each id
  Moment quietUntil = 0;        // no new one before
  FIELDS(panels, quietUntil)
};

struct Rating {
  bool wasAsked = false;
  int stars = 0;  // the latest that were given
  std::string text;
  FIELDS(wasAsked, stars, text)
};

// Each as the game is told.
ws::PushGiftPackage Catalogue(Player& player);
ws::PushGemShopInfo DailyGoods(Player& player);
ws::PushNpcChestInfo ChestStates(Player& player);

// Adds the chests' prices and limits.
void ListChests(ws::PushGiftPackage& catalogue);

inline void DescribeItem(game::ItemConf item, ws::CommonItemInfo& message) {
  message.set_itemid(item.id);
  message.set_itemcnt(item.num);
}

}  // namespace server
