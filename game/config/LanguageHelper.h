// Texts in the current language.
#pragma once
#include <string>
#include <string_view>

namespace game {

// Pending
class LanguageHelper {
 public:
  // The key itself when there is no text for it.
  static std::string Text(std::string_view key) { return std::string(key); }
  template <class... Args>
  static std::string Format(std::string_view key, const Args&...) {
    return std::string(key);
  }
  // From the texts that ship with the game: there before any language was loaded.
  static std::string LocalText(std::string_view key) { return std::string(key); }
};

}  // namespace game
