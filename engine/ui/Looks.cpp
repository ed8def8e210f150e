/*
 * Reads a table of template lines and picks those that fit a part, by the end of its class name
 * and by the words in its own name. The constructor parses the table into root_, and Find walks
 * that tree from types to names. Both Find and TitleOf rest on WordsOf, which gives lower-case
 * words, so the names in the table have to be in lower case to match.
 */
#include "engine/ui/Looks.h"

#include <fstream>
#include <sstream>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {
namespace {

// Whether one of the words is among "close|exit|quit".
bool Names(std::string_view choices, const std::vector<std::string>& words) {
  while (!choices.empty()) {
    const size_t end = choices.find('|');
    const std::string_view choice = choices.substr(0, end);
    for (std::string_view word : words) {
      // A plural matches too: "buttons" without its last letter equals the choice "button".
      if (word == choice || (word.ends_with('s') && word.substr(0, word.size() - 1) == choice)) return true;
    }
    if (end == choices.npos) break;
    choices.remove_prefix(end + 1);
  }
  return false;
}

}  // namespace

Looks::Looks() {
  std::ostringstream text;
  text << std::ifstream(Files::Project("assets/views/Usual.looks")).rdbuf();
  const std::string error = ParseTemplate(text.str(), "Usual.looks", root_);
  if (!error.empty()) LogError("{}", error);
}

std::vector<const TemplateLine*> Looks::Find(std::string_view className, std::string_view name,
                                             bool placed) const {
  std::vector<const TemplateLine*> found;
  const std::vector<std::string> words = WordsOf(name);
  for (const TemplateLine& type : root_.children) {
    // The end of the class name is enough: a line "Button" also holds for a class "CloseButton".
    if (!className.ends_with(type.name)) continue;
    found.push_back(&type);
    for (const TemplateLine& named : type.children) {
      if (!Names(named.name, words)) continue;
      found.push_back(&named);
      if (!placed && !named.children.empty()) found.push_back(&named.children[0]);
    }
  }
  return found;
}

std::vector<std::string> WordsOf(std::string_view name) {
  std::vector<std::string> words;
  bool begins = true, wasSmall = false;
  for (const char sign : name) {
    const bool big = sign >= 'A' && sign <= 'Z', small = sign >= 'a' && sign <= 'z';
    if (big || small) {
      // A capital begins a word only after a small letter or a sign that is no letter:
      // "friendURL2Name" gives "friend", "url" and "name".
      if (begins || (big && wasSmall)) words.emplace_back();
      words.back() += static_cast<char>(sign | 32);
    }
    begins = !big && !small;
    wasSmall = small;
  }
  return words;
}

std::string TitleOf(std::string_view name) {
  std::vector<std::string> words = WordsOf(name);
  // A lone word stays, or a part named "Text" would have no title.
  if (words.size() > 1 && Names("text|label|button|btn|toggle|txt|tmp", {words.back()})) words.pop_back();
  std::string title;
  for (const std::string& word : words) title += (title.empty() ? "" : " ") + word;
  if (!title.empty()) title[0] = static_cast<char>(title[0] & ~32);
  return title;
}

}  // namespace engine
