// Item lists of the protocol, as the game's own code takes them.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/common.pb.h"

namespace game {

inline std::vector<ItemConf> ToItemConfs(const Repeated<ws::CommonItem>& list) {
  std::vector<ItemConf> items;
  for (const ws::CommonItem& item : list) items.push_back({item.itemid(), item.itemnumber()});
  return items;
}
inline std::vector<ItemConf> ToItemConfs(const Repeated<ws::CommonItemInfo>& list) {
  std::vector<ItemConf> items;
  for (const ws::CommonItemInfo& item : list) items.push_back({item.itemid(), item.itemcnt()});
  return items;
}

}  // namespace game
