/*
 * Converts between UTF-8 bytes and code points. NextCharacter is the one decoder: counting and
 * capitals both walk the text with it, so they agree on what a broken byte is.
 */
#include "engine/core/Utf8.h"

#include <locale.h>
#include <wctype.h>

namespace engine {

// Needs at < text.size(). On failure `at` has passed the first byte only, so decoding picks up
// again at the very next one.
char32_t NextCharacter(std::string_view text, size_t& at) {
  constexpr char32_t kBroken = 0xFFFD;
  const auto first = static_cast<unsigned char>(text[at++]);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  // 0xC0 and 0xC1 could only begin overlong forms, and from 0xF5 on the result would exceed
  // 0x10FFFF.
  if (first < 0xC2 || first > 0xF4 || at + more > text.size()) return kBroken;
  // Keeps the lead byte's payload: 0xC3 0xA9 gives 3, then 3 << 6 | 0x29, which is 0xE9.
  char32_t character = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    const auto next = static_cast<unsigned char>(text[at + i]);
    if ((next & 0xC0) != 0x80) return kBroken;
    character = character << 6 | (next & 0x3F);
  }
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  const bool surrogate = character >= 0xD800 && character < 0xE000;
  if (character < kSmallest[more] || character > 0x10FFFF || surrogate) return kBroken;
  at += more;
  return character;
}

void AppendCharacter(std::string& text, char32_t c) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (c < 0x80) {
    add(c);
  } else if (c < 0x800) {
    add(0xC0 | c >> 6);
    add(0x80 | (c & 0x3F));
  } else if (c < 0x10000) {
    add(0xE0 | c >> 12);
    add(0x80 | (c >> 6 & 0x3F));
    add(0x80 | (c & 0x3F));
  } else {
    add(0xF0 | c >> 18);
    add(0x80 | (c >> 12 & 0x3F));
    add(0x80 | (c >> 6 & 0x3F));
    add(0x80 | (c & 0x3F));
  }
}

int CountCharacters(std::string_view text) {
  int count = 0;
  for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
  return count;
}

std::string UpperCase(std::string_view text) {
  // Made once and kept. Where the system lacks it, letters stay as they are.
  static const locale_t kUnicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string upper;
  for (size_t at = 0; at < text.size();) {
    const char32_t character = NextCharacter(text, at);
    AppendCharacter(upper, kUnicode ? char32_t(towupper_l(wint_t(character), kUnicode)) : character);
  }
  return upper;
}

}  // namespace engine
