// Small generic helpers: a pool of objects, pairs that print themselves, enumerators by name.
#pragma once
#include <algorithm>
#include <deque>
#include <optional>

#include <fmt/format.h>

#include "engine/core/EnumNames.h"
#include "engine/core/Run.h"

namespace engine::UIState {

// Objects made ahead. They belong to the pool and live as long as it does. Main thread only.
template <class T>
class BufferPool {
 public:
  explicit BufferPool(int size = 512, int growSize = 20) : growSize_(growSize) { Resize(size, false); }
  // The run's shared pool.
  static BufferPool& Instance() { return Run::Get<BufferPool>(); }
  static void InitPool(int size) { Instance().Resize(size, true); }
  static void InitPool(int size, int growSize) { Instance().SetGrowSize(growSize), InitPool(size); }

  void SetGrowSize(int growSize) { growSize_ = growSize; }
  int Length() const { return static_cast<int>(pool_.size()); }
  int Available() const { return Length() - next_; }
  int Allocated() const { return next_; }

  // Null when all are handed out and it may not grow.
  T* Allocate() {
    if (next_ >= Length() && growSize_ > 0) Resize(Length() + growSize_, true);
    return next_ < Length() ? pool_[size_t(next_++)] : nullptr;
  }
  // It is the next one to be handed out.
  void Release(T* object) {
    if (next_ > 0 && --next_ < Length()) pool_[size_t(next_)] = object;
  }
  void Reset() { Resize(Length(), false), next_ = 0; }
  void Resize(int size, bool keepExisting) {
    pool_.resize(keepExisting ? std::min(pool_.size(), size_t(size)) : 0);
    while (Length() < size) pool_.push_back(&made_.emplace_back());
  }

 private:
  std::deque<T> made_;
  std::vector<T*> pool_;
  int next_ = 0, growSize_;
};

template <class T>
std::string TextOf(const T& value) {
  return fmt::format("{}", value);
}
template <class T>
std::string TextOf(const std::optional<T>& value) {
  return value ? TextOf(*value) : "(null)";
}

template <class T1, class T2>
struct Pair {
  T1 first{};
  T2 second{};
  std::string ToString() const { return fmt::format("f:{} s:{}", TextOf(first), TextOf(second)); }
};

template <class T1, class T2, class T3>
struct Pair3 {
  T1 first{};
  T2 second{};
  T3 third{};
  std::string ToString() const {
    return fmt::format("f:{} s:{} t:{}", TextOf(first), TextOf(second), TextOf(third));
  }
};

struct Str2Enum {
  // The enumerator of that name, whatever the case of its letters; else the fallback.
  template <class E>
  static E To(std::string_view text, E fallback) {
    const auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    for (int i = 0; i < detail::kEnumCount && !text.empty(); ++i) {
      if (std::ranges::equal(detail::kValueNames<E>[size_t(i)], text, same)) return E(i + detail::kFirstEnum);
    }
    return fallback;
  }
};

}  // namespace engine::UIState
