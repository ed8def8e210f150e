// Comma-separated values a line at a time. A cell in double quotes may hold commas and, doubled, quotes, but
// no line break. Both throw when a file can't be opened, and the writer when it can't write.
#pragma once
#include <fstream>
#include <string>

#include "engine/core/CsvFile.h"

namespace game {

class CsvFileReader {
 public:
  explicit CsvFileReader(std::istream& stream) : stream_(stream) {}
  explicit CsvFileReader(const std::string& filename);

  // False, with the row as it was, at the end and at an empty line. A comma that ends a line begins no cell.
  bool ReadRow(CsvRow& row);
  const std::string& LineText() const { return lineText_; }  // that was read last

 private:
  std::ifstream file_;
  std::istream& stream_ = file_;
  std::string lineText_;
};

class CsvFileWriter {
 public:
  explicit CsvFileWriter(std::ostream& stream) : stream_(stream) {}
  explicit CsvFileWriter(const std::string& filename, bool append = false);

  void WriteRow(const CsvRow& row);
  // A stream doesn't go back: it becomes the next line, too.
  void ReplaceRow(int index, const CsvRow& row) { WriteRow(row); }
  const std::string& LineText() const { return lineText_; }  // that was written last

 private:
  std::ofstream file_;
  std::ostream& stream_ = file_;
  std::string lineText_;
};

}  // namespace game
