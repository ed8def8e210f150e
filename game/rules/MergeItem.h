// Adds up items where several lists of rewards are shown or given as one.
#pragma once
#include <algorithm>
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

// Each kind once, with all that there is of it.
inline std::vector<ItemConf> MergeItem(const std::vector<ItemConf>& items) {
  std::vector<ItemConf> kinds;
  for (const ItemConf& item : items) {
    const auto same = std::ranges::find(kinds, item.id, &ItemConf::id);
    if (same == kinds.end())
      kinds.push_back(item);
    else
      same->num += item.num;
  }
  return kinds;
}

}  // namespace game
