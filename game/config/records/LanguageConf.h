// The manifest of the language packs.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct LanguageConf {
  std::string code;
  std::string name;  // in that language
  FIELDS(code, name)
};
struct LanguageConfList {
  std::vector<LanguageConf> languages;
  FIELDS(languages)
};

// "Français" for "fr"; also for languages that the game doesn't have yet. Else "".
std::string_view NameOfLanguage(std::string_view code);

}  // namespace game
