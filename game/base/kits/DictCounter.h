// Counts by key.
#pragma once
#include <unordered_map>

namespace game {

template <class TKey>
struct DictCounter : std::unordered_map<TKey, int> {
  // Both return the new count.
  int AddValue(const TKey& key, int value) { return (*this)[key] += value; }
  // A count below 2 becomes 0, whatever is taken; a larger one may fall below 0. A missing key stays missing.
  int SubValue(const TKey& key, int value) {
    const auto found = this->find(key);
    return found == this->end() ? 0 : found->second = found->second < 2 ? 0 : found->second - value;
  }
};

}  // namespace game
