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
  for (const auto& [type, entry] : entries_)
    if (entry.edited) store_.Write({owner_.id, entry.name}, kKey, entry.pack(entry.value.get()));
}

void Records::Settle(bool keep) {
  isChanged_ = false;
  if (std::exchange(isErased_, false) && !keep) entries_.clear();
  for (auto& [type, entry] : entries_)
    if (std::exchange(entry.edited, false) && !keep) entry.value.reset();
}

void Records::NoteChange() {
  if (!std::exchange(isChanged_, true)) edited_.push_back(this);
}

}  // namespace server
