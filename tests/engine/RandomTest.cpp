#include "engine/core/Random.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

constexpr size_t kState = 312, kMiddle = 156;

// Undoes x ^= shifted(x), for a shift that leaves a few bits as they were.
template <class Shifted>
uint64_t Undo(uint64_t result, Shifted shifted) {
  uint64_t x = result;
  for (int i = 0; i < 64; ++i) x = result ^ shifted(x);
  return x;
}

// What a cheat reckons who knows how the standard library's generator works, and has seen as many numbers as
// its state has.
uint64_t Foresee(const std::vector<uint64_t>& seen) {
  const auto stateOf = [](uint64_t x) {
    x = Undo(x, [](uint64_t y) { return y >> 43; });
    x = Undo(x, [](uint64_t y) { return (y << 37) & 0xFFF7EEE000000000; });
    x = Undo(x, [](uint64_t y) { return (y << 17) & 0x71D67FFFEDA60000; });
    return Undo(x, [](uint64_t y) { return (y >> 29) & 0x5555555555555555; });
  };
  const uint64_t mixed = (stateOf(seen[0]) & 0xFFFFFFFF80000000) | (stateOf(seen[1]) & 0x7FFFFFFF);
  uint64_t next = stateOf(seen[kMiddle]) ^ (mixed >> 1) ^ (mixed & 1 ? 0xB5026F5AA96619E9 : 0);
  next ^= (next >> 29) & 0x5555555555555555;
  next ^= (next << 17) & 0x71D67FFFEDA60000;
  next ^= (next << 37) & 0xFFF7EEE000000000;
  return next ^ (next >> 43);
}

TEST(RandomTest, OnlyASeedMakesTheNextNumberForeseeable) {
  for (const bool isSeeded : {true, false}) {
    Random random;
    if (isSeeded) random.seed(7);
    std::vector<uint64_t> seen;
    while (seen.size() < kState) seen.push_back(random());
    EXPECT_EQ(random() == Foresee(seen), isSeeded);
  }
}

}  // namespace
}  // namespace engine
