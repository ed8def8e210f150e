// Texts that are numbers.
#pragma once
#include <charconv>
#include <optional>
#include <string_view>

namespace engine {

// Nothing when there is anything else in the text, a space or a "+" included, or when the number doesn't fit.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace engine
