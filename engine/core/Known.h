// A number from outside that stands for an enumerator. A server newer than the game may send one that the
// game doesn't know; an enumeration with such a value in it would lead beyond the end of a list.
//   state = Known(slot.state(), SlotStatus::Empty);
#pragma once
#include "engine/core/EnumNames.h"

namespace engine {

// The enumerator of an "enum class" with that number, or `otherwise` where there is none.
template <class E>
E Known(int number, E otherwise) {
  const int64_t index = int64_t{number} - detail::kFirstEnum;
  const bool isKnown =
      index >= 0 && index < detail::kEnumCount && !detail::kValueNames<E>[size_t(index)].empty();
  return isKnown ? static_cast<E>(number) : otherwise;
}

}  // namespace engine
