/*
 * Holds one owner's records in memory and writes back those that were edited. Write belongs inside
 * the transaction and Settle after it, when its outcome is known.
 */
#include "server/Records.h"

namespace server {

std::multimap<std::string_view, StoredType>& StoredTypes() {
  static std::multimap<std::string_view, StoredType> types;
  return types;
}

void Records::Erase() {
  store_.EraseAllOf(owner_.id);
  entries_.clear();
  isErased_ = true;
  NoteChange();
}

void Records::Write() {
  for (const auto& [place, entry] : entries_)
    if (entry.edited) store_.Write({owner_.id, entry.name}, place.second, entry.pack(entry.value.get()));
}

void Records::KeepFormer(const std::string& name, const std::string& packed) {
  constexpr int64_t kKept = 8;
  const std::vector<int64_t> rows = FormerRows(name);
  // The first one put aside goes to row 1; when the newest is in row 3, the next goes to row 4.
  const int64_t next = rows.empty() ? kPresent + 1 : rows.front() + 1;
  store_.Write({owner_.id, name}, next, packed);
  store_.Erase({owner_.id, name}, kPresent + 1, next - kKept);
}

std::vector<int64_t> Records::FormerRows(const std::string& name) {
  std::vector<int64_t> rows;
  for (const auto& [row, packed] :
       store_.Read({owner_.id, name}, Stretch{.from = kPresent + 1, .backwards = true}))
    rows.push_back(row);
  return rows;
}

void Records::Settle(bool keep) {
  isChanged_ = false;
  // After an Erase that is undone, even records that were merely read since came from the emptied
  // database, so all are dropped.
  if (std::exchange(isErased_, false) && !keep) entries_.clear();
  // An emptied value makes Find read the stored one again.
  for (auto& [place, entry] : entries_)
    if (std::exchange(entry.edited, false) && !keep) entry.value.reset();
}

void Records::NoteChange() {
  if (!std::exchange(isChanged_, true)) edited_.push_back(this);
}

}  // namespace server
