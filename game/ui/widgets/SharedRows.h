// The rows of a list that changes while the player taps in it: each tick answers somebody, a friend takes
// goods off the stall, or a task goes behind the others as its reward is claimed. Rows keep their places,
// whatever they are sorted by, and new ones stand last. Whatever goes leaves its place empty, and the others
// close up when nothing has gone for a moment.
//
//   SharedRows places_;
//   places_.Show(friends, users, [](FriendCell& cell, const LocalUser& user) { … });
#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/ListView.h"

namespace game {

class SharedRows {
 public:
  // `idOf` tells what a row is about, if that has no TopicOf.
  template <class Cell, class Row, class IdOf, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, IdOf idOf, Fill fill) {
    std::vector<std::optional<Topic>> ids;
    for (const Row& row : rows) ids.emplace_back(std::invoke(idOf, row));
    fill_ = [rows = std::move(rows), fill](size_t row, Object& cell) { fill(*cell.Get<Cell>(), rows[row]); };
    Place(*list, std::move(ids));
  }
  template <class Cell, class Row, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, Fill fill) {
    const auto idOf = [](const Row& row) {
      using engine::TopicOf;  // those of the game's types are found anyway
      return TopicOf(row);
    };
    Show(list, std::move(rows), idOf, std::move(fill));
  }
  // The list opens, or is sorted anew: its next rows stand as they come.
  void Clear() { isNew_ = true; }
  // Where the row about that stands, or -1.
  int Find(Topic id) const {
    const auto found = std::ranges::find(spots_, id, &Spot::id);
    return found == spots_.end() ? -1 : int(found - spots_.begin());
  }

 private:
  struct Spot {
    Topic id;
    std::optional<size_t> row;  // none once it is gone
    bool IsEmpty() const { return !row; }
  };

  void Place(ListView& list, std::vector<std::optional<Topic>> ids) {
    constexpr float kReaching = 3;  // seconds in which the finger may be on its way to the next row
    if (std::exchange(isNew_, false)) spots_.clear();
    bool hasGone = false;
    for (Spot& spot : spots_) {
      const auto own = std::ranges::find(ids, std::optional(spot.id));
      hasGone |= spot.row && own == ids.end();
      spot.row.reset();
      if (own == ids.end()) continue;
      spot.row = own - ids.begin();
      own->reset();
    }
    if (std::ranges::all_of(spots_, &Spot::IsEmpty)) spots_.clear();
    for (size_t row = 0; row < ids.size(); ++row)
      if (ids[row]) spots_.push_back({*ids[row], row});
    Fill(list);
    if (!hasGone) return;
    list.CancelInvokes();
    list.Invoke(kReaching, [this, &list] {
      std::erase_if(spots_, std::mem_fn(&Spot::IsEmpty));
      Fill(list);
    });
  }
  void Fill(ListView& list) {
    list.Show(int(spots_.size()), [this](int index, Object& cell) {
      const auto& [id, row] = spots_[size_t(index)];
      cell.SetActive(row.has_value());
      Box::Of(&cell)->about = id;
      if (row) fill_(*row, cell);
    });
  }

  std::vector<Spot> spots_;
  std::function<void(size_t row, Object& cell)> fill_;
  bool isNew_ = false;
};

}  // namespace game
