#include "engine/core/Math.h"

#include <charconv>

namespace engine {

bool Color::Parse(std::string_view text, Color& out) {
  if (!text.empty() && text.front() == '#') text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return false;
  uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  out = text.size() == 6 ? Hex(bits) : Hex(bits >> 8, float(bits & 255) / 255);
  return true;
}

}  // namespace engine
