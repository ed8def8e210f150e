// The rows of a list that changes while the player taps in it: each tick answers somebody, a friend takes
// goods off the stall, or somebody who could be invited goes offline. Whatever is new stands last. Whatever
// goes leaves its place empty, and the others close up when nothing has gone for a moment.
//
//   SharedRows<std::string> places_;
//   places_.Show(friends, users, &LocalUser::userID, [](FriendCell& cell, const LocalUser& user) { … });
#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/ListView.h"

namespace game {

template <class Id>
class SharedRows {
 public:
  template <class Cell, class Row, class IdOf, class Fill>
  void Show(const List<Cell>& list, std::vector<Row> rows, IdOf idOf, Fill fill) {
    constexpr float kReaching = 3;  // seconds in which the finger may be on its way to the next row
    if (rows.empty()) Clear();
    std::vector<std::optional<Row>> filled(places_.size());
    for (const Row& row : rows) {
      const Id id = std::invoke(idOf, row);
      size_t place = 0;
      while (place < places_.size() && (filled[place] || places_[place].id != id)) ++place;
      if (place == places_.size()) places_.push_back({id}), filled.emplace_back();
      filled[place] = row;
    }
    bool hasGone = false;
    for (size_t i = 0; i < places_.size(); ++i) {
      const bool wasEmpty = std::exchange(places_[i].isEmpty, !filled[i]);
      hasGone |= !filled[i] && !wasEmpty;
    }
    closeUp_ = [=, this] {
      std::erase_if(places_, [](const Place& place) { return place.isEmpty; });
      Show(list, rows, idOf, fill);
    };
    if (hasGone) {
      list->CancelInvokes();
      list->Invoke(kReaching, [this] {
        const auto closeUp = closeUp_;  // it sets the next one
        closeUp();
      });
    }
    list->Show(int(places_.size()), [filled = std::move(filled), idOf, fill](int index, Object& cell) {
      const std::optional<Row>& row = filled[size_t(index)];
      cell.SetActive(row.has_value());
      if (!row) return;
      Box::Of(&cell)->about = std::invoke(idOf, *row);
      fill(*cell.Get<Cell>(), *row);
    });
  }
  // The list opens, or is sorted anew.
  void Clear() { places_.clear(); }

 private:
  struct Place {
    Id id;
    bool isEmpty = false;
  };

  std::vector<Place> places_;
  std::function<void()> closeUp_;
};

}  // namespace game
