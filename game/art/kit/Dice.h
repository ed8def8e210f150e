// Random numbers that come out the same on every machine for the same seed.
#pragma once
#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>

namespace game {

class Dice {
 public:
  explicit Dice(std::string_view seed) {
    for (char c : seed) state_ = (state_ ^ uint8_t(c)) * 0x100000001B3;
  }

  // 0 up to, but without, 1.
  float Roll() {
    state_ += 0x9E3779B97F4A7C15;
    uint64_t z = state_;
    z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
    z = (z ^ z >> 27) * 0x94D049BB133111EB;
    return float((z ^ z >> 31) >> 40) / float(1 << 24);
  }
  float Between(float low, float high) { return low + (high - low) * Roll(); }
  // As often below 0 as above, at most `reach` away.
  float Around(float reach) { return Between(-reach, reach); }
  int Below(int count) { return int(Roll() * float(count)); }
  bool Chance(float probability) { return Roll() < probability; }
  template <class List>
  const auto& Pick(const List& list) {
    return std::data(list)[Below(int(std::size(list)))];
  }

 private:
  uint64_t state_ = 0xCBF29CE484222325;
};

// Plain models have fewer blades, leaves and petals, for which the dice roll less often. What comes after
// this scope stands in the same place all the same.
class OwnDice {
 public:
  explicit OwnDice(Dice& dice) : dice_(dice), next_(std::to_string(dice.Roll())) {}
  ~OwnDice() { dice_ = next_; }

 private:
  Dice& dice_;
  const Dice next_;
};

}  // namespace game
