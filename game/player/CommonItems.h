// Item lists of the protocol, as the game's own code takes them.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/common.pb.h"

namespace game {

template <class Item>
std::vector<ItemConf> ToItemConfs(const Repeated<Item>& list) {
  std::vector<ItemConf> items;
  for (const Item& item : list) {
    if constexpr (requires { item.itemcnt(); })
      items.push_back({item.itemid(), item.itemcnt()});
    else if constexpr (requires { item.itemnumber(); })
      items.push_back({item.itemid(), item.itemnumber()});
    else
      items.push_back({item.itemid(), item.itemnum()});
  }
  return items;
}

}  // namespace game
