// The rows of a list that changes while the player taps in it: each tick answers somebody, a friend takes
// goods off the stall, or a task goes behind the others as its reward is claimed. Rows keep their places,
// whatever they are sorted by, and new ones stand last. Whatever goes leaves its place empty, and the others
// close up when nothing has gone for a moment.
//
//   SharedRows places_;
//   places_.Show(friends, users, &LocalUser::userID, [](FriendCell& cell, const LocalUser& user) { … });
#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/ListView.h"

namespace game {

class SharedRows {
 public:
  template <class Cell, class Row, class IdOf, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, IdOf idOf, Fill fill) {
    std::vector<Topic> ids;
    for (const Row& row : rows) ids.emplace_back(std::invoke(idOf, row));
    fill_ = [rows = std::move(rows), fill](size_t row, Object& cell) { fill(*cell.Get<Cell>(), rows[row]); };
    Place(*list, ids);
  }
  // The same, for what has a TopicOf.
  template <class Cell, class Row, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, Fill fill) {
    Show(
        list, std::move(rows), [](const Row& row) { return TopicOf(row); }, std::move(fill));
  }
  // The list opens, or is sorted anew: its next rows stand as they come.
  void Clear() { isNew_ = true; }
  // Where the row about that stands, or -1.
  int Find(Topic id) const;

 private:
  struct Spot {
    Topic id;
    std::optional<size_t> row = {};  // none once it is gone
  };
  void Place(ListView& list, const std::vector<Topic>& ids);
  void Fill(ListView& list);

  std::vector<Spot> spots_;
  std::function<void(size_t row, Object& cell)> fill_;
  bool isNew_ = false;
};

}  // namespace game
