/*
 * Groups and shortens numbers, makes up names, and measures, cuts or filters UTF-8 text. The text
 * methods walk the bytes with NextCharacter, which moves the position past one character at a
 * time, so cuts fall between characters. StrLength and RetainSpecifyLengthStr share Weight, so
 * what the second keeps stays within its limit as the first measures it. StrLengthWithCJK goes by
 * Unicode category instead, and its results don't fit that limit.
 */
#include "game/base/kits/StringKit.h"

#include <hb.h>

#include "engine/core/Utf8.h"
#include "game/base/kits/CollectionKit.h"

namespace game {

namespace {

int Weight(char32_t c) { return c < 0x80 && c != '?' ? 1 : 2; }

}  // namespace

std::string StringKit::NumberStr(int64_t value) {
  std::string text = std::to_string(value);
  // Goes from the end in steps of three. The higher bound for negative numbers keeps a comma from
  // following the sign: -123 stays as it is, -1234 becomes -1,234.
  for (size_t at = text.size(); at > (value < 0 ? 4 : 3);) text.insert(at -= 3, 1, ',');
  return text;
}

std::string StringKit::NumberHandleZero(int64_t value) { return value < 1 ? "--" : std::to_string(value); }
std::string StringKit::NumberHandleZeroFormat(int64_t value) { return value < 1 ? "--" : NumberStr(value); }

std::string StringKit::OutOf(int64_t count, int64_t goal) {
  return fmt::format("{}/{}", std::min(count, goal), goal);
}

std::string StringKit::NumberFormat(int64_t number) {
  // Negated as unsigned, since the smallest int64_t has no positive counterpart.
  const uint64_t size = number < 0 ? 0 - static_cast<uint64_t>(number) : number;
  if (size < 10000) return std::to_string(number);
  uint64_t step = 1;
  while (size / step >= 1000) step *= 10;
  // Integer division cuts towards 0: 12345 gets step 100, 123 steps and so 12300, shown as 12.3k.
  // That is also why 999,999 shows as 999k and not as 1000k.
  const uint64_t cut = size / step * step;
  const char* sign = number < 0 ? "-" : "";
  return cut < 1000000 ? fmt::format("{}{}k", sign, cut / 1e3) : fmt::format("{}{}M", sign, cut / 1e6);
}

std::string StringKit::GenerateName(int len) {
  // "l" twice: it is wanted more often.
  static constexpr std::array<std::string_view, 22> kConsonants = {"b",  "c",  "d", "f", "g", "h", "j", "k",
                                                                   "l",  "m",  "l", "n", "p", "q", "r", "s",
                                                                   "sh", "zh", "t", "v", "w", "x"};
  static constexpr std::array<std::string_view, 7> kVowels = {"a", "e", "i", "o", "u", "ae", "y"};
  std::string name;
  // Each round adds one consonant and one vowel, and at least one round runs. A len of 5 takes
  // three rounds, so six letters or more.
  for (int i = 0; i < std::max(1, len); i += 2) {
    std::string consonant(CollectionKit::GetRandomValue(kConsonants));
    if (i == 0) std::ranges::transform(consonant, consonant.begin(), [](char c) { return char(c - 32); });
    name += consonant;
    name += CollectionKit::GetRandomValue(kVowels);
  }
  return name;
}

int StringKit::StrLength(std::string_view inputString) {
  int length = 0;
  for (size_t at = 0; at < inputString.size();) length += Weight(NextCharacter(inputString, at));
  return length;
}

std::string StringKit::RetainSpecifyLengthStr(std::string_view inputString, int length) {
  size_t kept = 0;
  // kept moves on only after a round without the break, so it marks the end of the last character
  // that fitted. With length 2, "aé" leaves 1 after the a and -1 after the é, so only "a" is kept.
  for (size_t at = 0; at < inputString.size(); kept = at) {
    length -= Weight(NextCharacter(inputString, at));
    if (length < 0) break;
  }
  return std::string(inputString.substr(0, kept));
}

int StringKit::StrLengthWithCJK(std::string_view inputString) {
  int length = 0;
  for (size_t at = 0; at < inputString.size();) {
    const char32_t c = NextCharacter(inputString, at);
    length += c >= 0x10000 ? 4 : IsCJKCharacter(c) ? 2 : 1;  // beyond that it is a pair of surrogates
  }
  return length;
}

bool StringKit::IsCJKCharacter(char32_t c) {
  // Ideographs, kana and Hangul syllables all fall under "other letter", so no code ranges are
  // needed for them. Unassigned code points count as wide too.
  switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_LETTER_NUMBER:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_NUMBER:
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_SURROGATE:
    case HB_UNICODE_GENERAL_CATEGORY_OTHER_SYMBOL:
    case HB_UNICODE_GENERAL_CATEGORY_UNASSIGNED:
      return true;
    default:
      return false;
  }
}

std::string StringKit::RemoveEmoji(std::string_view s) {
  std::string kept;
  for (size_t at = 0; at < s.size();) {
    const size_t start = at;
    const char32_t c = NextCharacter(s, at);
    // Everything from U+10000 up goes, and U+2702 to U+27B0 with both ends. What stays is copied
    // byte for byte.
    if (c < 0x10000 && (c < 0x2702 || c > 0x27B0)) kept += s.substr(start, at - start);
  }
  return kept;
}

}  // namespace game
