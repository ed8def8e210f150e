// A table that also keeps its pairs in a row, from the eldest to the newest.
#pragma once
#include <list>
#include <unordered_map>
#include <utility>

namespace game {

template <class TKey, class TValue>
class OrderedDictionary {
  using Pair = std::pair<const TKey, TValue>;

 public:
  // In access order a pair that is read becomes the newest; else only one that is stored does.
  explicit OrderedDictionary(bool accessOrder = false) : accessOrder_(accessOrder) {}
  OrderedDictionary(OrderedDictionary&&) = default;
  OrderedDictionary& operator=(OrderedDictionary&&) = default;

  int Count() const { return static_cast<int>(places_.size()); }
  bool ContainsKey(const TKey& key) const { return places_.contains(key); }

  // Null when the key is absent.
  TValue* TryGetValue(const TKey& key) {
    auto found = places_.find(key);
    if (found == places_.end()) return nullptr;
    if (accessOrder_) row_.splice(row_.end(), row_, found->second);
    return &found->second->second;
  }
  // Stores the pair as the newest, in place of what the key held.
  void Set(const TKey& key, TValue value) {
    Remove(key);
    places_[key] = row_.emplace(row_.end(), key, std::move(value));
  }
  // False when the key is absent.
  bool Remove(const TKey& key) {
    auto found = places_.find(key);
    if (found == places_.end()) return false;
    row_.erase(found->second);
    places_.erase(found);
    return true;
  }
  void Clear() { places_.clear(), row_.clear(); }

  // Only when there is one.
  const Pair& Eldest() const { return row_.front(); }
  // From the eldest to the newest. Removing a pair leaves the iterators at all others as they are.
  auto begin() const { return row_.begin(); }
  auto end() const { return row_.end(); }

 private:
  std::list<Pair> row_;
  std::unordered_map<TKey, typename std::list<Pair>::iterator> places_;
  bool accessOrder_;
};

}  // namespace game
