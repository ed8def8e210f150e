/*
 * Splits a pack into rows and cells and writes each row's first two cells into the map, a later
 * row replacing an earlier one with the same key. Line ends are unified first, since the cell
 * scanner knows only "\n".
 */
#include "game/config/language/LanguagePack.h"

#include "game/base/kits/TextKit.h"

namespace game {

namespace {

// Takes a cell from the front, up to the comma or line end that stands outside of quotes.
std::string_view TakeCell(std::string_view& rest) {
  // An unclosed quote makes the cell run to the end of the pack.
  bool isQuoted = false;
  size_t end = 0;
  for (;;) {
    end = std::min(isQuoted ? rest.find('"', end) : rest.find_first_of("\",\n", end), rest.size());
    if (!rest.substr(end).starts_with('"')) break;
    // From a longer run three are taken and the loop goes on: of four, the fourth opens the quotes
    // again.
    const size_t quotes = std::min(rest.find_first_not_of('"', end), rest.size()) - end;
    end += isQuoted ? std::min(quotes, size_t(3)) : 1;  // two stand for one, one or three end it
    isQuoted = !isQuoted || quotes == 2;
  }
  const std::string_view cell = rest.substr(0, end);
  rest.remove_prefix(end);
  return cell;
}

std::string Unquote(std::string_view cell) {
  const std::string text = TextKit::ReplaceText(cell, "\"\"", "\"");
  const bool isWrapped = text.size() >= 2 && text.front() == '"' && text.back() == '"';
  return isWrapped ? text.substr(1, text.size() - 2) : text;
}

}  // namespace

void ReadLanguagePack(std::string_view pack, std::unordered_map<std::string, std::string>& texts) {
  // Pairs go first; otherwise "\r\n" inside a quoted text would become two line breaks.
  const std::string lines = TextKit::ReplaceText(TextKit::ReplaceText(pack, "\r\n", "\n"), "\r", "\n");
  std::string_view rest = lines;
  if (rest.starts_with("\xef\xbb\xbf")) rest.remove_prefix(3);
  while (!rest.empty()) {
    std::string cells[2];
    size_t count = 0;
    for (bool isRow = true; isRow && !rest.empty();) {
      const std::string_view cell = TakeCell(rest);
      if (count < 2) cells[count] = Unquote(cell);
      ++count;
      // Must be read before the separator is removed.
      isRow = rest.starts_with(',');
      if (!rest.empty()) rest.remove_prefix(1);
    }
    if (count >= 2) texts[std::move(cells[0])] = std::move(cells[1]);
  }
}

}  // namespace game
