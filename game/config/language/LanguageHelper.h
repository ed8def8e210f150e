// Texts in the current language, by their keys:
//   label->Set(LanguageHelper::Format("friend_number", 12, 100));   // "Friends: {0}/{1}"
// They are phrases: what shows one follows the language by itself.
#pragma once
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/core/Phrase.h"

namespace game {

class LanguageHelper {
 public:
  // What a text can be formatted with: texts and numbers.
  class Argument {
   public:
    template <class T>
    Argument(const T& value) {
      if constexpr (std::is_floating_point_v<T>)
        value_ = double(value);
      else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
        value_ = int64_t(value);
      else
        value_ = Phrase(value);
    }

   private:
    friend class LanguageHelper;
    std::variant<Phrase, int64_t, double> value_;
  };

  // The key itself, and an error in the log, when there is no text for it. Here and below, white space around
  // a key doesn't count.
  static Phrase Text(std::string_view key);
  static bool TextIsExist(std::string_view key);
  // The text with its places filled: {0} for the first argument, {0,6} for a width, {0:D2} and {0:0.0} for
  // digits; {0:small}, {0:a} and {0:day|days} bend words, see Grammar.h. A string among the arguments is
  // never markup. A text that asks for more than was given is logged and stays unfilled; a test counts the
  // arguments of every call that spells out its key.
  template <class... Args>
  static Phrase Format(std::string_view key, const Args&... args) {
    return Fill(Text(key), {Argument(args)...});
  }

  // From the texts that ship with the game, which are there before any other. "" when there is none.
  static Phrase LocalText(std::string_view key);
  template <class... Args>
  static Phrase LocalFormat(std::string_view key, const Args&... args) {
    return Fill(LocalText(key), {Argument(args)...});
  }
  static bool KeyExists(std::string_view key);  // among those

  static Phrase Fill(Phrase text, std::vector<Argument> args);

 private:
  static std::string FillOrRepair(const std::string& text, std::span<const Argument> args);
  static std::string FillOnce(std::string_view text, std::span<const Argument> args);
  static std::string Print(const Argument& argument, std::string_view format);
};

}  // namespace game
