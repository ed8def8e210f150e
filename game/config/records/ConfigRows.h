// What the records of the configuration files have in common. Each file has one root record; Init() completes
// it once it is read, and throws when the file can't be right.
#pragma once
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "engine/core/Fields.h"
#include "game/config/records/ItemConf.h"

namespace game {

// A list as most files wrap it.
template <class Row>
struct Details {
  std::vector<Row> detailList;
  FIELDS(detailList)
};

// Finds the rows of a list by number. The list stays as it is from then on; records with an index can be
// moved, but not copied.
template <class Row>
class RowIndex {
 public:
  enum class Twice { Refuse, FirstCounts };

  RowIndex() = default;
  RowIndex(RowIndex&&) = default;
  RowIndex& operator=(RowIndex&&) = default;

  void Build(const std::vector<Row>& rows, int Row::*number, Twice twice = Twice::Refuse) {
    rows_.clear();
    rows_.reserve(rows.size());
    for (const Row& row : rows)
      if (!rows_.try_emplace(row.*number, &row).second && twice == Twice::Refuse)
        throw std::runtime_error(fmt::format("there are two rows with the number {}", row.*number));
  }
  // Null when there is none.
  const Row* Find(int number) const {
    auto found = rows_.find(number);
    return found == rows_.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<int, const Row*> rows_;
};

// For short lists: the first row with that number, or null.
template <class Row>
const Row* FindRow(const std::vector<Row>& rows, int Row::*number, int value) {
  for (const Row& row : rows)
    if (row.*number == value) return &row;
  return nullptr;
}

// "4,0,-6", as the files write cells and sizes on the grid. What is missing or no number is 0.
engine::IVec3 ParseCell(std::string_view text);

}  // namespace game
