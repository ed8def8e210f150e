// The names of enumerators, as they stand in the source: for logs, and for things that are named after them.
//   animator->Play(EnumName(SlotStatus::Complete));   // "Complete"
#pragma once
#include <array>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

namespace detail {

constexpr int kFirstEnum = -2, kEnumCount = 258;

// Empty for a value that has no name.
template <auto value>
constexpr std::string_view ValueName() {
  std::string_view text = __PRETTY_FUNCTION__;  // "... [value = game::Way::Left]" or "[value = (game::Way)7]"
  if (text.find("= (") != text.npos) return "";
  text.remove_suffix(1);
  return text.substr(text.rfind(':') + 1);
}

template <class E, int... i>
constexpr auto ValueNames(std::integer_sequence<int, i...>) {
  return std::array<std::string_view, kEnumCount>{ValueName<static_cast<E>(i + kFirstEnum)>()...};
}

template <class E>
inline constexpr auto kValueNames = ValueNames<E>(std::make_integer_sequence<int, kEnumCount>());

}  // namespace detail

// For values from -2 to 255 of an "enum class". The number itself when the value has no name.
template <class E>
std::string EnumName(E value) {
  const int index = static_cast<int>(value) - detail::kFirstEnum;
  if (index >= 0 && index < detail::kEnumCount && !detail::kValueNames<E>[index].empty())
    return std::string(detail::kValueNames<E>[index]);
  return std::to_string(static_cast<int>(value));
}

}  // namespace engine
