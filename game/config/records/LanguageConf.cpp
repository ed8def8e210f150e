/*
 * Finds a language's name for itself by scanning a small fixed table.
 */
#include "game/config/records/LanguageConf.h"

namespace game {

namespace {

struct DisplayName {
  std::string_view code, name;
};
constexpr DisplayName kDisplayNames[] = {
    {"en", "English"},    {"th", "ไทย"},        {"vn", "Tiếng việt"},  {"pl", "Polski"},
    {"zh", "中文(简体)"}, {"es", "Español"},    {"cs", "Čeština"},     {"it", "Italiano"},
    {"tr", "Türkçe"},     {"ru", "Русский"},    {"tw", "中文(繁體)"},  {"kr", "한국어"},
    {"fr", "Français"},   {"de", "Deutsch"},    {"ar", "العربية"},     {"jp", "日本語"},
    {"pt", "Português"},  {"nl", "Nederlands"}, {"ro", "Limba română"}};

}  // namespace

// Codes must match exactly, case included: "zh" gives the simplified Chinese name and "tw" the
// traditional one, while "EN" gives an empty view. The result points to static text and never
// expires.
std::string_view NameOfLanguage(std::string_view code) {
  for (const DisplayName& language : kDisplayNames)
    if (language.code == code) return language.name;
  return {};
}

}  // namespace game
