/*
 * Turns comma-separated text into records whose fields are reached through their descriptions.
 * Read takes notes and empty lines off `rest`, makes the first row into a list of Field pointers
 * and sends the cells of later rows through StoreCell, which undoes escapes, applies the converter
 * and lets Store write by the field's kind. Mistakes are thrown on the way, and Read turns them
 * into the text it returns. By then the rows before the mistake have been added, which is why
 * ReadContent collects into a list of its own.
 */
#include "game/base/csv/CsvHelper.h"

#include <fstream>
#include <stdexcept>

#include "engine/core/CsvFile.h"
#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "engine/core/Utf8.h"

namespace game {

namespace {

using Kind = FieldType::Kind;

// Of nothing but blanks, the first step leaves an empty text; the last search then returns npos,
// and npos + 1 is 0, so the result is empty.
std::string_view Trim(std::string_view text) {
  constexpr std::string_view kBlank = " \t\r\n\v\f";
  text.remove_prefix(std::min(text.find_first_not_of(kBlank), text.size()));
  return text.substr(0, text.find_last_not_of(kBlank) + 1);
}

// The values that a cell holds, parted by `separator`, without their escapes.
std::vector<std::string> Unescape(std::string_view cell, std::optional<char> separator) {
  std::vector<std::string> values(1);
  for (size_t at = 0; at < cell.size(); ++at) {
    if (cell[at] == separator) {
      values.emplace_back();
    } else {
      // Steps over the backslash, so the next character isn't compared with the separator:
      // `4\,5,6` gives "4,5" and "6". A backslash at the very end stands for itself.
      if (cell[at] == '\\' && at + 1 < cell.size()) ++at;
      values.back() += cell[at];
    }
  }
  for (std::string& value : values) value = Trim(value);
  return values;
}

template <class Number>
bool StoreNumber(std::string_view text, void* to) {
  if (text.starts_with('+')) text.remove_prefix(1);
  const std::optional<Number> number = ParseNumber<Number>(text);
  if (number) *static_cast<Number*>(to) = *number;
  return number.has_value();
}

// The type must tell the field's true width, for the number is written through a bare pointer and
// a wider one would run into what lies behind it.
bool StoreInteger(const FieldType& type, std::string_view text, void* to) {
  switch (type.size) {
    case 1:
      return type.isSigned ? StoreNumber<int8_t>(text, to) : StoreNumber<uint8_t>(text, to);
    case 2:
      return type.isSigned ? StoreNumber<int16_t>(text, to) : StoreNumber<uint16_t>(text, to);
    case 4:
      return type.isSigned ? StoreNumber<int32_t>(text, to) : StoreNumber<uint32_t>(text, to);
    default:
      return type.isSigned ? StoreNumber<int64_t>(text, to) : StoreNumber<uint64_t>(text, to);
  }
}

bool StoreBool(std::string text, void* to) {
  // Taken as unsigned char, since std::tolower is undefined for negative values other than EOF.
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  *static_cast<bool*>(to) = text == "true";
  return text == "true" || text == "false";
}

// False when the text is no such value. Kinds that a cell can't hold are passed over.
bool Store(const FieldType& type, const std::string& text, void* to) {
  const std::string& number = text.empty() ? "0" : text;
  switch (type.kind) {
    case Kind::Text:
      *static_cast<std::string*>(to) = text;
      return true;
    case Kind::Bool:
      return StoreBool(text.empty() ? "false" : text, to);
    case Kind::Int:
      return StoreInteger(type, number, to);
    case Kind::Float:
      return type.size == sizeof(float) ? StoreNumber<float>(number, to) : StoreNumber<double>(number, to);
    default:
      return true;
  }
}

struct TitleNotes {
  std::vector<std::string> lines;
};

void StoreCell(const Field& field, const std::string& cell, void* record,
               const CsvHelper::Converters& converters) {
  const auto converted = [&](const std::string& value) {
    const auto own = converters.find(field.name);
    // An empty value goes round the converter, which therefore needn't cope with one.
    return own == converters.end() || value.empty() ? value : own->second(value);
  };
  void* to = field.In(record);
  if (field.type->kind == Kind::List) {
    const auto& list = static_cast<const ListType&>(*field.type);
    if (list.fixed) return;
    list.clear(to);
    // Unescape makes one empty value of an empty cell, which would give the list an element.
    if (cell.empty()) return;
    // The answer of Store is dropped, so a number that doesn't fit leaves its element as `add`
    // made it and the row still counts.
    for (const std::string& value : Unescape(cell, ',')) Store(*list.element, converted(value), list.add(to));
    return;
  }
  const std::string value = converted(Unescape(cell, std::nullopt)[0]);
  if (Store(*field.type, value, to)) return;
  const char* expected = field.type->kind == Kind::Bool  ? "true or false"
                         : field.type->kind == Kind::Int ? "a whole number"
                                                         : "a number";
  throw std::runtime_error(fmt::format("{} expects {}, not \"{:.40}\"", field.name, expected, value));
}

// Takes the next line when it is a note, which may stand in quotes.
std::optional<std::string_view> TakeNote(std::string_view& rest, char sign) {
  const std::string quoted = {'"', sign};
  if (!rest.starts_with(sign) && !rest.starts_with(quoted)) return std::nullopt;
  const std::string_view line = rest.substr(0, rest.find_first_of("\r\n"));
  rest.remove_prefix(line.size());
  return line;
}

}  // namespace

std::string CsvHelper::Character(const std::string& value) {
  // Counts bytes, so a letter that takes several in UTF-8 is refused. "A" becomes "65", as a char
  // field is stored from a number.
  if (value.size() != 1) throw std::runtime_error(fmt::format("\"{:.40}\" is not one character", value));
  return std::to_string(int(value[0]));
}

bool CsvHelper::IsSameName(std::string_view a, std::string_view b) { return UpperCase(a) == UpperCase(b); }

// Only a Read that succeeds replaces these lines; after one that fails they are still those of the
// table before. Copy them to keep them beyond the next.
const std::vector<std::string>& CsvHelper::LastFileTitleNote() { return Run::Get<TitleNotes>().lines; }

std::string CsvHelper::Load(const std::string& fullName, std::string& content) {
  std::ifstream file(fullName, std::ios::binary);
  content.assign(std::istreambuf_iterator<char>(file), {});
  // The iterators read past the stream's own state, so this tells whether the file could be
  // opened. An empty file passes, and Read then misses its column names.
  return file ? "" : fullName + ": can't be read";
}

std::string CsvHelper::Read(std::string_view content, std::string_view file, char note,
                            const Converters& converters, const Record& record, void* rows,
                            void* (*add)(void* rows)) {
  // Left in place, the mark would become part of the first column's name, and that column would
  // find no field.
  if (constexpr std::string_view kByteOrderMark = "\uFEFF"; content.starts_with(kByteOrderMark)) {
    content.remove_prefix(kByteOrderMark.size());
  }
  std::string_view rest = content;
  std::vector<const Field*> columns;
  CsvRow cells;
  std::vector<std::string> notes;
  try {
    while (true) {
      rest.remove_prefix(std::min(rest.find_first_not_of("\r\n"), rest.size()));
      if (const auto line = TakeNote(rest, note)) {
        if (columns.empty()) notes.emplace_back(*line);
        continue;
      }
      std::string_view next = rest;  // a mistake is told with the line where its row begins
      if (!TakeCsvRow(next, cells)) break;
      // Too few cells are a mistake, while surplus ones are passed over, as the loop below goes by
      // the columns.
      if (cells.size() < columns.size())
        throw std::runtime_error(fmt::format("{} cells for {} columns", cells.size(), columns.size()));
      if (columns.empty()) {
        // A name without a field still takes its place in the list as null, so that cells and
        // columns stay in step.
        for (const std::string& name : cells) columns.push_back(record.Find(Trim(name)));
      } else {
        void* row = add(rows);
        for (size_t i = 0; i < columns.size(); ++i)
          if (columns[i]) StoreCell(*columns[i], cells[i], row, converters);
      }
      rest = next;
    }
    if (columns.empty()) throw std::runtime_error("no row of column names");
    Run::Get<TitleNotes>().lines = std::move(notes);
    return "";
  } catch (const std::runtime_error& error) {
    const auto line = 1 + std::count(content.begin(), rest.begin(), '\n');
    return fmt::format("{}:{}: {}", file, line, error.what());
  }
}

}  // namespace game
