// Rows of comma-separated values: cells in double quotes may hold commas, line breaks and, doubled, quotes.
#pragma once
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

namespace game {

using CsvRow = std::vector<std::string>;

// Takes the next row from the front of the text, passing over empty lines. False at the end.
// Throws when a quoted cell never closes.
bool TakeCsvRow(std::string_view& text, CsvRow& row);

// Both throw when the file can't be opened, and the writer when it can't be written.
class CsvFileReader {
 public:
  explicit CsvFileReader(const std::string& filename);
  CsvFileReader(const CsvFileReader&) = delete;
  // False at the end of the file.
  bool ReadRow(CsvRow& row) { return TakeCsvRow(rest_, row); }

 private:
  std::string text_;
  std::string_view rest_;
};

class CsvFileWriter {
 public:
  explicit CsvFileWriter(const std::string& filename, bool append = false);
  void WriteRow(const CsvRow& row);

 private:
  std::ofstream file_;
};

}  // namespace game
