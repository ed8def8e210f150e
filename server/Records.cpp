#include "server/Records.h"

namespace server {

void Records::Collect(std::vector<Store::Entry>& changes) const {
  if (erased_) changes.push_back({owner_});
  for (const auto& [type, entry] : entries_)
    if (entry.edited) changes.push_back({owner_, entry.name, entry.write(entry.value.get())});
}

void Records::Settle(bool keep) {
  if (std::exchange(erased_, false) && !keep) entries_.clear();
  for (auto& [type, entry] : entries_) {
    if (!std::exchange(entry.edited, false) || keep) continue;
    entry.value.reset();
  }
}

}  // namespace server
