#include "server/Store.h"

namespace server {

std::optional<std::string> Store::Read(int64_t owner, std::string_view name) {
  std::optional<Entry> entry = entries_.Get({owner, std::string(name)});
  if (!entry) return std::nullopt;
  return std::move(entry->value);
}

void Store::Write(const std::vector<Entry>& entries) {
  if (entries.empty()) return;
  database_.Transaction([&] {
    for (const Entry& entry : entries) {
      if (entry.name.empty())
        entries_.Where(&Entry::owner, entry.owner).Delete();
      else
        entries_.Put(entry);
    }
  });
}

}  // namespace server
