#include "engine/core/CsvFile.h"

#include <stdexcept>

namespace game {

namespace {

// The text between the quotes that `text` begins with, which moves on behind them.
std::string TakeQuoted(std::string_view& text) {
  std::string cell;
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
    if (!text.starts_with(',')) return true;
    text.remove_prefix(1);
  }
}

CsvFileReader::CsvFileReader(const std::string& filename) {
  std::ifstream file(filename, std::ios::binary);
  if (!file) throw std::runtime_error("can't open " + filename);
  text_.assign(std::istreambuf_iterator<char>(file), {});
  rest_ = text_;
}

CsvFileWriter::CsvFileWriter(const std::string& filename, bool append)
    : file_(filename, append ? std::ios::app : std::ios::trunc) {
  if (!file_) throw std::runtime_error("can't open " + filename);
}

void CsvFileWriter::WriteRow(const CsvRow& row) {
  // A row of one empty cell would otherwise read as an empty line.
  const bool lonely = row.size() == 1 && row[0].empty();
  std::string line;
  for (const std::string& cell : row) {
    if (&cell != &row[0]) line += ',';
    if (!lonely && cell.find_first_of("\",\r\n") == cell.npos) {
      line += cell;
      continue;
    }
    line += '"';
    for (char c : cell) line.append(c == '"' ? 2 : 1, c);
    line += '"';
  }
  if (!(file_ << line << '\n' << std::flush)) throw std::runtime_error("can't write a row");
}

}  // namespace game
