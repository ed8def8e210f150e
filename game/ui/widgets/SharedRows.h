// The rows of a list that other people change while the player taps in it: a friend takes goods off the
// stall, or somebody who could be invited goes offline. Rows keep their places, see KeepPlaces.h. Where
// another row comes to stand all the same, a press does nothing for a moment: it was meant for the row
// before.
//
//   SharedRows<std::string> places_;
//   places_.Show(friends, users, &LocalUser::userID, [](FriendCell& cell, const LocalUser& user) { … });
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Pointer.h"
#include "game/ui/widgets/KeepPlaces.h"

namespace game {

template <class Id>
class SharedRows {
 public:
  template <class Cell, class Row, class IdOf, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, IdOf idOf, Fill fill) {
    const std::vector<Id> before = shown_;
    KeepPlaces(shown_, rows, idOf);
    list.Show(std::move(rows), std::move(fill));
    for (size_t i = 0; i < std::min(before.size(), shown_.size()); ++i)
      if (Cell* cell = before[i] == shown_[i] ? nullptr : list[int(i)])
        Run::Get<Pointers>().KeepBusy(Box::Of(cell->object)->OnScreen().Intersect(list->GetBox().OnScreen()));
  }
  // The list opens, or is sorted anew.
  void Clear() { shown_.clear(); }

 private:
  std::vector<Id> shown_;
};

}  // namespace game
