// Tables of comma-separated values into records, through the records' FIELDS:
//   # Lines that begin with the note character are passed over, and so are empty ones.
//   Id,Name,ProductId
//   1,Seed,"4,5"
// The first row names the columns. A column goes to the field of that name; one without a field is ignored,
// and a field without a column keeps its default. A list takes several values in one cell. A backslash before
// a character takes it as it is, such as a comma within one value of a list.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct CsvHelper {
  // Fills rows and returns "". When the text is broken or doesn't fit, returns what is wrong, as in
  //   chess.csv:12: Id expects a whole number, not "many"
  // and leaves rows as they were. Empty cells are 0, false or "", and so is what doesn't fit within a list.
  template <class T>
  [[nodiscard]] static std::string ReadContent(std::string_view content, std::vector<T>& rows,
                                               std::string_view file = "csv", char note = '#') {
    std::vector<T> read;
    const auto add = [](void* list) -> void* { return &static_cast<std::vector<T>*>(list)->emplace_back(); };
    std::string error = Read(content, file, note, engine::RecordOf<T>(), &read, add);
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

 private:
  static std::string Load(const std::string& fullName, std::string& content);
  // `add` makes a record in `rows`.
  static std::string Read(std::string_view content, std::string_view file, char note,
                          const engine::Record& record, void* rows, void* (*add)(void* rows));
};

}  // namespace game
