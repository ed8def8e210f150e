/*
 * Turns lines of text into cells and back, on a file or on a stream from the caller. ReadRow
 * fetches a line and lets TakeCell cut one cell after another off its front. WriteRow quotes cells
 * where needed, joins them and sends the line off.
 */
#include "game/base/csv/CsvStream.h"

#include <stdexcept>

namespace game {
namespace {

// Moves on to the comma behind the cell, or the end.
std::string TakeCell(std::string_view& line) {
  const bool isQuoted = line.starts_with('"');
  std::string cell;
  if (isQuoted) {
    for (line.remove_prefix(1); !line.empty(); line.remove_prefix(1)) {
      // The first of two quotes is skipped and the second kept: "a""b",c yields a"b and leaves ,c
      // for the next call.
      if (line.starts_with("\"\""))
        line.remove_prefix(1);
      else if (line.starts_with('"'))
        break;
      cell += line.front();
    }
  }
  const std::string_view rest = line.substr(0, line.find(','));
  line.remove_prefix(rest.size());
  return isQuoted ? cell : std::string(rest);
}

std::string Quoted(const std::string& cell) {
  if (cell.find_first_of("\",") == cell.npos) return cell;
  std::string quoted = "\"";
  for (const char sign : cell) quoted.append(sign == '"' ? 2 : 1, sign);
  return quoted + '"';
}

}  // namespace

CsvFileReader::CsvFileReader(const std::string& filename) : file_(filename, std::ios::binary) {
  if (!file_) throw std::runtime_error("can't open " + filename);
  std::string mark(3, ' ');
  if (file_.read(mark.data(), 3) && mark == "\uFEFF") return;
  // A file under three bytes has set the fail bit, with which the seek would do nothing.
  file_.clear();
  file_.seekg(0);
}

bool CsvFileReader::ReadRow(CsvRow& row) {
  if (!std::getline(stream_, lineText_)) return false;
  if (lineText_.ends_with('\r')) lineText_.pop_back();
  if (lineText_.empty()) return false;
  row.clear();
  // Dropping one comma after each cell keeps the empty ones: a,,b gives three cells.
  for (std::string_view line = lineText_; !line.empty(); line.remove_prefix(line.starts_with(',')))
    row.push_back(TakeCell(line));
  return true;
}

CsvFileWriter::CsvFileWriter(const std::string& filename, bool append)
    : file_(filename, append ? std::ios::app : std::ios::trunc) {
  if (!file_) throw std::runtime_error("can't open " + filename);
}

void CsvFileWriter::WriteRow(const CsvRow& row) {
  lineText_.clear();
  for (const std::string& cell : row) lineText_ += (&cell == &row[0] ? "" : ",") + Quoted(cell);
  if (!(stream_ << lineText_ << '\n' << std::flush)) throw std::runtime_error("can't write a row");
}

}  // namespace game
