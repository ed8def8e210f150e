// Tables of comma-separated values into records, through the records' FIELDS:
//   # Lines that begin with the note character are passed over, and so are empty ones.
//   Id,Name,ProductId
//   1,Seed,"4,5"
// The first row names the columns. A column goes to the field of that name; one without a field is ignored,
// and a field without a column keeps its default. A list takes several values in one cell. A backslash before
// a character takes it as it is, such as a comma within one value of a list.
// A field that two columns may feed is listed twice, as in FIELDS(id, Named("Key", id)).
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Files.h"

namespace game {

struct CsvHelper {
  // Turns a value of a column into one that its field can hold. May throw std::runtime_error.
  using ICustomConvert = std::function<std::string(const std::string& value)>;
  using Converters = std::map<std::string, ICustomConvert, std::less<>>;  // by the name of the field
  // For a field that is a char: exactly one character.
  static std::string Character(const std::string& value);
  // For an enumeration: a member's name in any case, or its number.
  template <class E>
  static std::string Member(const std::string& value) {
    for (int number = 0; number < 256; ++number)
      if (IsSameName(engine::EnumName(E(number)), value)) return std::to_string(number);
    return value;
  }

  // Fills rows and returns "". When the text is broken or doesn't fit, returns what is wrong, as in
  //   chess.csv:12: Id expects a whole number, not "many"
  // and leaves rows as they were. Empty cells are 0, false or "", and so is what doesn't fit within a list.
  template <class T>
  [[nodiscard]] static std::string ReadContent(std::string_view content, std::vector<T>& rows,
                                               std::string_view file = "csv", char note = '#',
                                               const Converters& converters = {}) {
    std::vector<T> read;
    const auto add = [](void* list) -> void* { return &static_cast<std::vector<T>*>(list)->emplace_back(); };
    std::string error = Read(content, file, note, converters, engine::RecordOf<T>(), &read, add);
    if (error.empty()) rows = std::move(read);
    return error;
  }
  // The same with the text of a file.
  template <class T>
  [[nodiscard]] static std::string ReadFile(const std::string& fullName, std::vector<T>& rows,
                                            char note = '#') {
    std::string content;
    std::string error = Load(fullName, content);
    return error.empty() ? ReadContent(content, rows, fullName, note) : error;
  }
  // And with one that ships with the game.
  template <class T>
  [[nodiscard]] static std::string ReadBuiltIn(const std::string& name, std::vector<T>& rows) {
    const std::optional<std::string> content = engine::Files::BuiltIn(name);
    return content ? ReadContent(*content, rows, name) : name + ": can't be read";
  }
  // The notes above the column names of the table that was read last, as they stand.
  static const std::vector<std::string>& LastFileTitleNote();

 private:
  static bool IsSameName(std::string_view a, std::string_view b);
  static std::string Load(const std::string& fullName, std::string& content);
  // `add` makes a record in `rows`.
  static std::string Read(std::string_view content, std::string_view file, char note,
                          const Converters& converters, const engine::Record& record, void* rows,
                          void* (*add)(void* rows));
};

}  // namespace game
