// What names are made of: letters and digits of any alphabet with their marks, and a few signs. For players,
// clans and roles.
#pragma once
#include <locale.h>
#include <wctype.h>

#include <string>
#include <string_view>

#include "engine/core/Utf8.h"

namespace game {

inline locale_t AllAlphabets() {
  static const locale_t all = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return all;
}

// Fillers, which are letters that nobody sees, aren't any.
inline bool IsLetterOrDigit(char32_t sign) {
  constexpr std::u32string_view kFillers = U"\u115F\u1160\u3164\uFFA0";
  return iswalnum_l(wint_t(sign), AllAlphabets()) && kFillers.find(sign) == kFillers.npos;
}

// An accent or the like, which is put on the letter before it.
inline bool IsMark(char32_t sign) {
  static const wctype_t marks = wctype_l("combining", AllAlphabets());
  return iswctype_l(wint_t(sign), marks, AllAlphabets());
}

// The name without everything else. Only some may have several words.
inline std::string CleanName(std::string_view typed, bool mayHaveBlanks = false) {
  constexpr std::u32string_view kSigns = U"-_.,;";
  std::string name;
  bool isInLetter = false;
  for (size_t at = 0; at < typed.size();) {
    const char32_t sign = engine::NextCharacter(typed, at);
    isInLetter = IsLetterOrDigit(sign) || (isInLetter && IsMark(sign));
    if (isInLetter || kSigns.find(sign) != kSigns.npos || (mayHaveBlanks && sign == U' '))
      engine::AppendCharacter(name, sign);
  }
  return name;
}

inline bool HasLetterOrDigit(std::string_view name) {
  for (size_t at = 0; at < name.size();)
    if (IsLetterOrDigit(engine::NextCharacter(name, at))) return true;
  return false;
}

// What the game calls a team when it is founded.
inline std::string TeamNameOf(const std::string& founder) { return "Player " + founder + "'s Team"; }

}  // namespace game
