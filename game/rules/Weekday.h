// Days of the week, by the game's clock: fish bite better on theirs, and each sender pays double on one.
#pragma once
#include <cstdint>

namespace game {

// From 1, Monday, to 7.
constexpr int WeekdayAt(int64_t time) {
  constexpr int64_t kDay = 86'400, kThursday = 3;  // the first second of all was on one
  return int((time / kDay + kThursday) % 7) + 1;
}

}  // namespace game
