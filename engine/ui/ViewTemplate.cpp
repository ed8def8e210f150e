/*
 * Reads the indented text of a template into a tree of TemplateLine, and finds the known word
 * nearest to a misspelt one. ParseTemplate cuts the text into lines and works out their levels;
 * ParseLine takes a line apart through TakeWord and TakeValue, which move the front of one
 * string_view forward as they read. Errors are returned as text, and the first one ends the
 * reading.
 */
#include "engine/ui/ViewTemplate.h"

namespace engine {
namespace {

// Takes what comes before the first of these signs off the text, which then begins with the sign.
std::string_view TakeUntil(std::string_view& text, std::string_view signs) {
  const std::string_view taken = text.substr(0, text.find_first_of(signs));
  text.remove_prefix(taken.size());
  return taken;
}

// The next three read a part of "name key=value key2="a b" flag", and tell what is wrong, or nothing.

std::string TakeValue(std::string_view& text, TemplateValue& word) {
  // Without quotes a value ends at a space; within them it ends at the next quotation mark, so it
  // can't contain one.
  if (!text.starts_with('"')) {
    word.value = TakeUntil(text, " ");
    return "";
  }
  text.remove_prefix(1);
  word.value = TakeUntil(text, "\"");
  if (text.empty()) return "the text after " + word.key + "= has no closing quotation mark";
  text.remove_prefix(1);
  return "";
}

std::string TakeWord(std::string_view& text, TemplateValue& word) {
  word.key = TakeUntil(text, " =");
  // "hidden" is bare; "name=" is not, though its value is empty.
  word.bare = !text.starts_with('=');
  if (word.bare) return "";
  text.remove_prefix(1);
  const std::string error = TakeValue(text, word);
  return error.empty() && word.key.empty() ? "a value has no name before its '='" : error;
}

std::string ParseLine(std::string_view text, TemplateLine& line) {
  for (;;) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    if (text.empty()) return "";
    TemplateValue word;
    if (std::string error = TakeWord(text, word); !error.empty()) return error;
    if (!line.name.empty())
      line.values.push_back(std::move(word));
    else if (word.bare)
      line.name = std::move(word.key);
    else
      return "the line begins with a value; a part or class comes first";
  }
}

}  // namespace

std::string ParseTemplate(std::string_view text, std::string_view file, TemplateLine& root) {
  std::vector<TemplateLine*> open;  // the newest line of each level
  int number = 0;
  auto error = [&](const std::string& cause) {
    return std::string(file) + ":" + std::to_string(number) + ": " + cause;
  };
  while (!text.empty()) {
    ++number;
    const size_t end = text.find('\n');
    std::string_view line = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
    const size_t spaces = line.find_first_not_of(' ');
    if (spaces == line.npos || line[spaces] == '#') continue;
    if (line[spaces] == '\t') return error("tabs don't indent here; two spaces a level do");
    const size_t level = spaces / 2;
    // A line may stand one level below the newest at most: after a line with 2 spaces `open` holds
    // 2, so 4 spaces fit, but 6, which is level 3, don't.
    if (spaces % 2 || level > open.size()) return error("the indentation fits no line above");
    if (level == 0 && !open.empty()) return error("only the first line stands without indentation");

    TemplateLine parsed;
    parsed.number = number;
    if (std::string cause = ParseLine(line.substr(spaces), parsed); !cause.empty()) return error(cause);
    // Pointers to this level and below go first, because emplace_back may move the older siblings
    // they point to. Those above stay valid, since the vectors that hold these lines don't grow
    // here.
    open.resize(level);
    if (level == 0) {
      root = std::move(parsed);
      open.push_back(&root);
    } else {
      open.push_back(&open.back()->children.emplace_back(std::move(parsed)));
    }
  }
  return open.empty() ? error("the template is empty") : "";
}

std::string_view Nearest(std::string_view word, const std::vector<std::string_view>& candidates) {
  auto distance = [](std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (size_t i = 1; i <= a.size(); ++i) {
      size_t diagonal = std::exchange(row[0], i);
      for (size_t j = 1; j <= b.size(); ++j) {
        // row[j] still has its value from the round before, and `diagonal` that of its left
        // neighbour. Setting bit 32 makes capital and small letters equal. "tile" against "title"
        // gives 1.
        const size_t change = diagonal + ((a[i - 1] | 32) != (b[j - 1] | 32));
        diagonal = std::exchange(row[j], std::min({change, row[j] + 1, row[j - 1] + 1}));
      }
    }
    return row.back();
  };
  std::string_view best;
  // A word of up to 8 letters may be 2 changes away, one of 12 letters 4. Of equally near
  // candidates the first wins.
  size_t nearest = std::max<size_t>(2, word.size() / 3) + 1;
  for (std::string_view candidate : candidates) {
    if (size_t d = distance(word, candidate); d < nearest) {
      nearest = d;
      best = candidate;
    }
  }
  return best;
}

}  // namespace engine
