// The rows of a list that other people change while the player taps in it: a friend takes goods off the
// stall, or somebody who could be invited goes offline. Rows keep their places, see KeepPlaces.h.
//
//   SharedRows<std::string> places_;
//   places_.Show(friends, users, &LocalUser::userID, [](FriendCell& cell, const LocalUser& user) { … });
#pragma once
#include "engine/ui/ListView.h"
#include "game/ui/widgets/KeepPlaces.h"

namespace game {

template <class Id>
class SharedRows {
 public:
  template <class Cell, class Row, class IdOf, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, IdOf idOf, Fill fill) {
    KeepPlaces(shown_, rows, idOf);
    list.Show(std::move(rows), idOf, std::move(fill));
  }
  // The list opens, or is sorted anew.
  void Clear() { shown_.clear(); }

 private:
  std::vector<Id> shown_;
};

}  // namespace game
