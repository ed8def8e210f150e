/*
 * Cuts one row per call from the front of the caller's view, which moves on, so a loop until false
 * reads the whole text.
 */
#include "engine/core/CsvFile.h"

#include <stdexcept>

namespace engine {

namespace {

// The text between the quotes that `text` begins with, which moves on behind them.
std::string TakeQuoted(std::string_view& text) {
  std::string cell;
  // In "a""b" the quote at 2 is followed by another, so one is kept and ++at skips the second; the
  // cell becomes a"b.
  for (size_t at = 1;; ++at) {
    const size_t quote = text.find('"', at);
    if (quote == text.npos) throw std::runtime_error("a quoted cell never closes");
    cell += text.substr(at, quote - at);
    at = quote + 1;
    if (at == text.size() || text[at] != '"') {
      text.remove_prefix(at);
      return cell;
    }
    cell += '"';
  }
}

}  // namespace

bool TakeCsvRow(std::string_view& text, CsvRow& row) {
  row.clear();
  text.remove_prefix(std::min(text.find_first_not_of("\r\n"), text.size()));
  if (text.empty()) return false;
  while (true) {
    std::string quoted;
    const bool isQuoted = text.starts_with('"');
    if (isQuoted) quoted = TakeQuoted(text);
    const size_t end = std::min(text.find_first_of(",\r\n"), text.size());
    row.push_back(isQuoted ? std::move(quoted) : std::string(text.substr(0, end)));
    text.remove_prefix(end);
    // A comma at the end of a row leaves one more, empty cell: "a," has two.
    if (!text.starts_with(',')) return true;
    text.remove_prefix(1);
  }
}

}  // namespace engine
