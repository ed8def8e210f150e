// The languages of the game.
#pragma once
#include <string>

namespace game {

// Pending
class LanguageManager {
 public:
  static std::string CurrentLang() { return "en"; }
  static void InitLanguageList() {}
  static void LoadLanguageByFile() {}
};

}  // namespace game
