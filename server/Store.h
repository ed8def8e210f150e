// Values on disk, by owner and name. Main thread only.
#pragma once
#include "engine/core/DbTable.h"

namespace server {

class Store {
 public:
  // One without a name takes everything of its owner away.
  struct Entry {
    int64_t owner = 0;
    std::string name = {};
    std::string value = {};
    FIELDS(owner, name, value)
  };

  // Without a file it forgets all with its end. Throws std::runtime_error when the file can't be used.
  explicit Store(const std::string& file = "") : database_(file) {}

  std::optional<std::string> Read(int64_t owner, std::string_view name);
  // All of them or, when it throws or the program dies on the way, none.
  void Write(const std::vector<Entry>& entries);

 private:
  engine::Database database_;
  engine::DbTable<Entry, 2> entries_{database_, "records"};
};

}  // namespace server
