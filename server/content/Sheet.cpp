/*
 * Turns CSV text into typed rows. Sheets::Read takes the first row that isn't a note as the list
 * of fields, then has a new row appended for each later one and fills it cell by cell. CellReader
 * parses by the field's kind and calls itself for the parts of lists and records. Words in number
 * cells are looked up in Names, which must be filled before a sheet that uses them is read. An
 * error in a cell travels up to Sheets::Read, which adds the file, line and column.
 */
#include "server/content/Sheet.h"

#include <chrono>
#include <stdexcept>

#include "engine/core/CsvFile.h"
#include "engine/core/Files.h"
#include "engine/core/Lookup.h"
#include "engine/core/Numbers.h"
#include "game/config/records/ItemConf.h"

namespace server {

namespace {

using namespace engine;
using Kind = FieldType::Kind;

template <class Number>
bool IsNumber(std::string_view cell, Number& number) {
  const std::optional<Number> parsed = ParseNumber<Number>(cell);
  if (parsed) number = *parsed;
  return parsed.has_value();
}

// "1h30m" in seconds.
bool IsDuration(std::string_view cell, int64_t& seconds) {
  // Clears what a failed IsDate may have left in the same variable, since the sum starts here.
  seconds = 0;
  while (!cell.empty()) {
    // With no unit letter left this is the cell's size, which is refused below. 1h30m goes round
    // twice: 1 * 3600, then 30 * 60, which makes 5400.
    const size_t unit = std::min(cell.find_first_of("dhms"), cell.size());
    int64_t amount = 0;
    if (unit == cell.size() || !IsNumber(cell.substr(0, unit), amount)) return false;
    seconds += amount * (cell[unit] == 'd' ? 86400 : cell[unit] == 'h' ? 3600 : cell[unit] == 'm' ? 60 : 1);
    cell.remove_prefix(unit + 1);
  }
  return true;
}

// "2031-12-31" in Unix seconds.
bool IsDate(std::string_view cell, int64_t& seconds) {
  int year = 0;
  unsigned month = 0, day = 0;
  if (cell.size() != 10 || cell[4] != '-' || cell[7] != '-' || !IsNumber(cell.substr(0, 4), year) ||
      !IsNumber(cell.substr(5, 2), month) || !IsNumber(cell.substr(8, 2), day))
    return false;
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month),
                                         std::chrono::day(day)};
  seconds = std::chrono::sys_seconds(std::chrono::sys_days(date)).time_since_epoch().count();
  // The right shape isn't enough: 2031-02-30 gets this far, but ok() turns it down, and the
  // seconds already written mean nothing then.
  return date.ok();
}

// Calls the function with each part of the text.
template <class Function>
void ForEachPart(std::string_view text, char between, const Function& function) {
  // Empty parts are skipped, so doubled blanks add nothing to a list. After the last part, end + 1
  // lies beyond the size and ends the loop.
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(between, start), text.size());
    if (end > start) function(text.substr(start, end - start));
    start = end + 1;
  }
}

class CellReader {
 public:
  explicit CellReader(const Names& names) : names_(names) {}

  void Read(std::string_view cell, const FieldType& type, void* to) const {
    switch (type.kind) {
      case Kind::Bool:
        *static_cast<bool*>(to) = cell == "yes";
        if (cell != "yes" && cell != "no") throw std::runtime_error("it's either yes or no");
        return;
      case Kind::Int: {
        const int64_t number = Number(cell);
        if (type.size < 8 && number != Low32(number))
          throw std::runtime_error(fmt::format("{} is too much", cell));
        std::memcpy(to, &number, type.size);
        return;
      }
      case Kind::Float: {
        double number = 0;
        if (!IsNumber(cell, number)) throw std::runtime_error(fmt::format("'{}' is no number", cell));
        if (type.size == sizeof(float))
          *static_cast<float*>(to) = float(number);
        else
          *static_cast<double*>(to) = number;
        return;
      }
      case Kind::Text:
        *static_cast<std::string*>(to) = cell;
        return;
      case Kind::Record:
        return ReadParts(cell, static_cast<const RecordType&>(type), to);
      case Kind::List: {
        const auto& list = static_cast<const ListType&>(type);
        // In a list of items, wheat*3 coin*10 is cut at the blank first; each piece comes back to
        // Read as a record, which cuts it at the star.
        return ForEachPart(cell, ' ',
                           [&](std::string_view part) { Read(part, *list.element, list.add(to)); });
      }
      default:
        throw std::runtime_error("sheets can't hold this kind of field");
    }
  }

 private:
  int64_t Number(std::string_view cell) const {
    int64_t number = 0;
    // The order decides: whatever reads as a number, date or duration is never looked up as a
    // name. An empty cell would pass as a duration of 0, but neither Sheets::Read nor ForEachPart
    // hands one on.
    if (IsNumber(cell, number) || IsDate(cell, number) || IsDuration(cell, number)) return number;
    return names_.Get(cell);
  }

  // "wheat*3": the fields in their order. One of an item needs no number.
  void ReadParts(std::string_view cell, const RecordType& type, void* to) const {
    const std::span<const Field> fields = type.record().Fields();
    size_t next = 0;
    ForEachPart(cell, '*', [&](std::string_view part) {
      if (next == fields.size()) throw std::runtime_error(fmt::format("'{}' has too many parts", cell));
      Read(part, *fields[next].type, fields[next].In(to));
      ++next;
    });
    // A lone wheat fills one field, so num becomes 1 here; wheat*3 fills two and keeps its 3.
    // Other records keep their defaults for the fields left out.
    if (&type == &FieldKind<game::ItemConf>::type && next == 1) static_cast<game::ItemConf*>(to)->num = 1;
  }

  const Names& names_;
};

}  // namespace

const int* Names::Find(std::string_view name) const { return FindValue(numbers_, std::string(name)); }

int Names::Get(std::string_view name) const {
  if (const int* number = Find(name)) return *number;
  throw std::runtime_error(fmt::format("there is no '{}'", name));
}

void Sheets::Read(std::string_view name, const Record& record, void* rows, void* (*add)(void* rows)) const {
  const std::string file = fmt::format("{}/{}.csv", folder_, name);
  const std::optional<std::string> text = Files::Read(file);
  if (!text) throw std::runtime_error(file + " is missing");
  const CellReader reader(names);
  std::string_view rest = *text;
  std::vector<const Field*> columns;
  engine::CsvRow row;
  std::string_view column;
  try {
    while (engine::TakeCsvRow(rest, row)) {
      if (row[0].starts_with('#')) continue;
      if (columns.empty()) {
        for (const std::string& title : row) {
          columns.push_back(record.Find(title));
          if (!columns.back()) throw std::runtime_error(fmt::format("no column is called '{}'", title));
        }
        continue;
      }
      if (row.size() > columns.size()) throw std::runtime_error("there are more cells than columns");
      // The next add may move the rows in memory, so this pointer holds only while the present row
      // is filled.
      void* const to = add(rows);
      for (size_t i = 0; i < row.size(); ++i) {
        column = columns[i]->name;
        if (!row[i].empty()) reader.Read(row[i], *columns[i]->type, columns[i]->In(to));
      }
    }
  } catch (const std::exception& error) {
    const auto line = std::count(text->begin(), text->end() - ptrdiff_t(rest.size()), '\n');
    throw std::runtime_error(fmt::format("{}.csv:{}: {} ({})", name, line, error.what(), column));
  }
}

}  // namespace server
