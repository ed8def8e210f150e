/*
 * Bends a printed value to fit its sentence: a small first letter, an article, a singular or
 * plural word, or a count. Tags in front of the value are skipped when its first character is
 * examined, but stay in the result.
 */
#include "game/config/language/Grammar.h"

#include <cctype>

namespace game {
namespace {

// Where the first word begins, behind any tags.
size_t StartOf(std::string_view text) {
  // "<b><i>Bread" gives 6. A tag that isn't closed gives the size of the text, so callers check
  // for the end.
  size_t at = 0;
  while (at < text.size() && text[at] == '<') at = std::min(text.find('>', at), text.size() - 1) + 1;
  return at;
}

std::string Small(std::string name) {
  if (const size_t start = StartOf(name); start < name.size())
    name[start] = char(std::tolower(uint8_t(name[start])));
  return name;
}

bool IsOne(std::string_view number) {
  number.remove_prefix(StartOf(number));
  // True for "1" and "<b>1</b>", but not for "10" or "1.5".
  return number.starts_with('1') && (number.size() == 1 || number[1] == '<');
}

}  // namespace

bool IsGrammar(std::string_view form) {
  return form == "small" || form == "a" || form == "times" || form.find('|') != form.npos;
}

// Expects a form that IsGrammar accepts. The value itself is dropped for "day|days", so a text
// that shows the number as well needs "{0} {0:day|days}".
std::string Bend(std::string value, std::string_view form) {
  if (form == "small") return Small(std::move(value));
  if (form == "a") {
    const std::string name = Small(std::move(value));
    const size_t start = StartOf(name);
    // "u" isn't among the vowels, so "unit" becomes "a unit".
    const bool isVowel =
        start < name.size() && std::string_view("aeio").find(name[start]) != std::string_view::npos;
    return (isVowel ? "an " : "a ") + name;
  }
  if (form == "times") return IsOne(value) ? "" : std::move(value) + " × ";
  const size_t bar = form.find('|');
  return std::string(IsOne(value) ? form.substr(0, bar) : form.substr(bar + 1));
}

}  // namespace game
