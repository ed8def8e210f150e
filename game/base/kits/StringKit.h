// Numbers as short texts, and texts measured and cleaned for display.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace game {

struct StringKit {
  static std::string NumberStr(int64_t value);  // 1,234,567
  // "--" for a number below 1: nothing to show yet.
  static std::string NumberHandleZero(int64_t value);
  static std::string NumberHandleZeroFormat(int64_t value);  // with NumberStr
  // "7/10" for a bar that is full at the goal, and "10/10" for whatever is beyond.
  static std::string OutOf(int64_t count, int64_t goal);
  // At most three digits and a letter from 10,000 on, never rounded up: 12.3k, 999k, 1.23M.
  static std::string NumberFormat(int64_t number);

  // Of consonants and vowels in turn, `len` letters or a few more.
  static std::string GenerateName(int len);

  // How much room a text takes: 1 for each ASCII character but "?", 2 for any other.
  static int StrLength(std::string_view inputString);
  // The longest beginning of it that takes no more room than that.
  static std::string RetainSpecifyLengthStr(std::string_view inputString, int length);
  // The same, with 2 only for characters of scripts that are written in squares, signs and symbols.
  static int StrLengthWithCJK(std::string_view inputString);
  static bool IsCJKCharacter(char32_t c);

  static std::string RemoveEmoji(std::string_view s);
};

}  // namespace game
