// So many of each item.
#pragma once
#include <algorithm>
#include <map>
#include <unordered_map>
#include <vector>

#include "game/config/records/ItemConf.h"

namespace game {

class ItemCounts {
 public:
  int Get(int id) const {
    const auto found = counts_.find(id);
    return found == counts_.end() ? 0 : found->second;
  }
  void Set(int id, int num) { counts_[id] = num; }
  void Add(int id, int num) { counts_[id] += num; }

  // Whether all of that is there at the same time.
  bool Has(const std::vector<ItemConf>& items) const {
    std::map<int, int64_t> needed;
    for (const ItemConf& item : items) needed[item.id] += item.num;
    return std::ranges::all_of(needed, [this](const auto& need) { return Get(need.first) >= need.second; });
  }
  // False, with nothing taken, when there is too little.
  bool Take(const std::vector<ItemConf>& items) {
    if (!Has(items)) return false;
    for (const ItemConf& item : items) Add(item.id, -item.num);
    return true;
  }

  auto begin() const { return counts_.begin(); }
  auto end() const { return counts_.end(); }
  void Clear() { counts_.clear(); }

 private:
  std::unordered_map<int, int> counts_;
};

}  // namespace game
