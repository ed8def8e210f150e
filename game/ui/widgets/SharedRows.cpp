/*
 * Keeps each row in its spot while the list changes. Place matches the new ids to the old spots,
 * appends new ones and leaves empty what has gone, and Fill draws the result.
 */
#include "game/ui/widgets/SharedRows.h"

#include <algorithm>

namespace game {

void SharedRows::Place(ListView& list, const std::vector<Topic>& ids) {
  constexpr float kReaching = 3;  // seconds in which the finger may be on its way to the next row
  if (std::exchange(isNew_, false)) spots_.clear();
  const std::vector<Spot> before = spots_;
  for (Spot& spot : spots_) spot.row.reset();
  for (size_t row = 0; row < ids.size(); ++row) {
    // A spot that already has a row is passed over, so an id that comes twice gets two spots.
    const auto isIts = [&](const Spot& spot) { return !spot.row && spot.id == ids[row]; };
    auto own = std::ranges::find_if(spots_, isIts);
    if (own == spots_.end()) own = spots_.insert(own, {ids[row]});
    own->row = row;
  }
  bool hasGone = false, isOther = true;
  for (size_t i = 0; i < before.size(); ++i) {
    hasGone |= before[i].row && !spots_[i].row;
    isOther &= !spots_[i].row;
  }
  // None of the old rows is left, so there are no places to keep, and the new rows start at the
  // top.
  if (isOther) spots_.erase(spots_.begin(), spots_.begin() + std::ssize(before));
  Fill(list);
  if (!hasGone) return;
  // Another loss starts the wait anew, so the gaps close three seconds after the last one.
  list.CancelInvokes();
  list.Invoke(kReaching, [this, &list] {
    std::erase_if(spots_, [](const Spot& spot) { return !spot.row; });
    Fill(list);
  });
}

void SharedRows::Fill(ListView& list) {
  list.Show(int(spots_.size()), [this](int index, Object& cell) {
    const Spot& spot = spots_[size_t(index)];
    cell.SetActive(spot.row.has_value());
    if (!spot.row) return;
    Box::Of(&cell)->about = spot.id;
    fill_(*spot.row, cell);
  });
}

int SharedRows::Find(Topic id) const {
  const auto found = std::ranges::find(spots_, id, &Spot::id);
  return found == spots_.end() ? -1 : int(found - spots_.begin());
}

}  // namespace game
