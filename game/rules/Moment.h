// Points in time. For the compiler they are types of their own, though they count like any other number: so a
// record knows which of its fields are moments, and a clock that is put right moves those and nothing else
// (see server/ClockChange.h).
#pragma once
#include <cstdint>
#include <type_traits>

namespace game {

using Moment = long long;                 // Unix seconds
using Milliseconds = unsigned long long;  // the same, finer
static_assert(!std::is_same_v<Moment, int64_t> && !std::is_same_v<Milliseconds, uint64_t>);

}  // namespace game
