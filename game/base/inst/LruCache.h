// A cache that keeps what was used last, within a budget.
#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>

#include <fmt/format.h>

#include "game/base/inst/OrderedDictionary.h"

namespace game {

template <class TKey, class TValue>
class LruCache {
 public:
  explicit LruCache(int maxSize) : maxSize_(maxSize) {}
  virtual ~LruCache() = default;

  // Told of each entry that had to go, once it is out. Not of those that were removed or replaced.
  std::function<void(const TKey&, TValue&)> entryEvicted;

  // What the entries weigh together, and how much they may. A lower budget takes effect with the next Put.
  int Size() const { return size_; }
  int MaxSize() const { return maxSize_; }
  void SetMaxSize(int maxSize) { maxSize_ = maxSize; }

  bool ContainsKey(const TKey& key) const { return map_.ContainsKey(key); }
  // From the eldest to the newest. Walking it is no use of an entry.
  const OrderedDictionary<TKey, TValue>& Map() const { return map_; }
  std::unordered_map<TKey, TValue> Snapshot() const { return {map_.begin(), map_.end()}; }
  bool ContainsValue(const TValue& value) const {
    return std::ranges::any_of(map_, [&](const auto& entry) { return entry.second == value; });
  }

  // Counts as a use. Null when the key is absent and Create has nothing for it.
  TValue* Get(const TKey& key) {
    TValue* value = map_.TryGetValue(key);
    ++(value ? hits_ : misses_);
    if (value) return value;
    if (std::optional<TValue> made = Create(key)) Put(key, std::move(*made));
    return map_.TryGetValue(key);
  }
  // Stores the value as the one used last and evicts down to the budget. Returns what the key held before.
  std::optional<TValue> Put(const TKey& key, TValue value) {
    const int size = CheckedSizeOf(key, value);
    std::optional<TValue> previous = Take(key);
    map_.Set(key, std::move(value));
    size_ += size;
    TrimToSize(maxSize_);
    return previous;
  }
  // Takes the entry out and hands it over.
  std::optional<TValue> Remove(const TKey& key) {
    std::optional<TValue> value = Take(key);
    ++(value ? hits_ : misses_);
    return value;
  }

  void EvictAll() { TrimToSize(0); }
  // Evicts entries that weigh `stepSize` together. True once the cache is empty.
  bool EvictAllByStep(int stepSize) {
    TrimToSize(std::max(0, size_ - stepSize));
    return size_ < 1;
  }

  std::string ToString() const {
    const int64_t requests = int64_t{hits_} + misses_;
    return fmt::format("LruCache[maxSize={},hits={},misses={},hitRate={}]", maxSize_, hits_, misses_,
                       requests ? int64_t{hits_} * 100 / requests : 0);
  }

 protected:
  virtual std::optional<TValue> Create(const TKey& key) { return std::nullopt; }
  // What an entry weighs: the same each time it is asked, and never below 0.
  virtual int SizeOf(const TKey& key, const TValue& value) const { return 1; }

 private:
  int CheckedSizeOf(const TKey& key, const TValue& value) const {
    const int size = SizeOf(key, value);
    if (size < 0) throw std::logic_error("a cache entry weighs less than nothing");
    return size;
  }
  std::optional<TValue> Take(const TKey& key) {
    TValue* found = map_.TryGetValue(key);
    if (!found) return std::nullopt;
    size_ -= CheckedSizeOf(key, *found);
    std::optional<TValue> value = std::move(*found);
    map_.Remove(key);
    return value;
  }
  void TrimToSize(int maxSize) {
    while (size_ > maxSize && map_.Count() > 0) {
      const TKey key = map_.Eldest().first;
      std::optional<TValue> value = Take(key);
      if (entryEvicted) entryEvicted(key, *value);
    }
  }

  OrderedDictionary<TKey, TValue> map_{true};
  int size_ = 0, maxSize_;
  int hits_ = 0, misses_ = 0;
};

}  // namespace game
