// Tables that are made from the designers' sheets: rows with a number each. They are read strictly, so that
// a table is whole or not there at all.
#pragma once
#include <string>
#include <string_view>

#include "game/config/records/ConfigRows.h"

namespace game {

// Reads a list of rows, each of which has every field. Fractions of whole numbers are cut off.
// Throws std::runtime_error with what is wrong, as in "cfg_chessboard.json: row 3 has no number
// 'difficulty'".
void ReadTable(std::string_view json, std::string_view file, const engine::Record& row, void* rows,
               void* (*add)(void* rows));

template <class Row>
class Table {
 public:
  Table() = default;
  explicit Table(std::string_view json, std::string_view file = "json") {
    ReadTable(json, file, engine::RecordOf<Row>(), &rows_,
              [](void* rows) -> void* { return &static_cast<std::vector<Row>*>(rows)->emplace_back(); });
    index_.Build(rows_, &Row::id);
  }

  const std::vector<Row>& DataList() const { return rows_; }  // in the file's order
  // Null when there is none.
  const Row* GetOrDefault(int id) const { return index_.Find(id); }
  // Throws when there is none.
  const Row& Get(int id) const {
    if (const Row* row = GetOrDefault(id)) return *row;
    throw std::out_of_range(fmt::format("no row {}", id));
  }

 private:
  std::vector<Row> rows_;
  RowIndex<Row> index_;
};

}  // namespace game
