// The designers' sheets: CSV files whose first row names the fields of a record. Cells are written for
// people:
//   needs          wheat*3 coin*10      items by name, with how many; a list is separated by blanks
//   time           1h30m                or a plain number of seconds
//   until          2031-12-31           the beginning of that day
// Empty cells keep the field's default. Lines that begin with # are notes.
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Fields.h"

namespace server {

// What cells call the numbers of the game: "wheat" is 106.
class Names {
 public:
  // The first number of a name counts.
  void Add(std::string_view name, int number) { numbers_.try_emplace(std::string(name), number); }
  const int* Find(std::string_view name) const;
  int Get(std::string_view name) const;  // throws when there is none

 private:
  std::unordered_map<std::string, int> numbers_;
};

class Sheets {
 public:
  explicit Sheets(std::string folder) : folder_(std::move(folder)) {}
  Names names;

  // Throws std::runtime_error with the place, as in
  //   products.csv:12: there is no 'weat' (needs)
  template <class Row>
  std::vector<Row> Read(std::string_view name) const {
    std::vector<Row> rows;
    Read(name, engine::RecordOf<Row>(), &rows,
         [](void* rows) -> void* { return &static_cast<std::vector<Row>*>(rows)->emplace_back(); });
    return rows;
  }

 private:
  void Read(std::string_view name, const engine::Record& record, void* rows, void* (*add)(void* rows)) const;

  std::string folder_;
};

}  // namespace server
