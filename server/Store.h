// Values on disk, in lists that each have an owner and a name. Main thread only.
#pragma once
#include <limits>

#include "engine/core/Database.h"

namespace server {

// Some rows of a list, by their numbers.
struct Stretch {
  int64_t from = std::numeric_limits<int64_t>::min(),
          to = std::numeric_limits<int64_t>::max();  // both included
  int limit = std::numeric_limits<int>::max();
  bool backwards = false;  // from the last one on
};

class Store {
 public:
  struct List {
    int64_t owner = 0;
    std::string name;
  };
  using Key = engine::DbValue;

  // Without a file it forgets all with its end. Throws std::runtime_error when the file can't be used.
  explicit Store(const std::string& file = "");

  std::optional<std::string> Read(const List& list, Key key);
  std::vector<std::pair<int64_t, std::string>> Read(const List& list, const Stretch& stretch);
  int Count(const List& list);

  void Write(const List& list, const Key& key, const std::string& value);
  void Erase(const List& list, Key key);
  void Erase(const List& list, int64_t from, int64_t to);
  void EraseAllOf(int64_t owner);
  // Each row that has that value, whatever its key.
  void EraseValue(const List& list, std::string value);
  // How often one of these was called so far.
  int64_t Writes() const { return writes_; }
  // Who has made the server keep the rows that come from now on, until that is changed. 0: whoever owns them.
  int64_t keeper = 0;
  // The bytes of all rows that are there for somebody, wherever they lie.
  int64_t KeptFor(int64_t keeper);
  // Puts what `change` returns in place of each value. `list` is its list's name.
  using Change = std::function<std::string(std::string_view list, const std::string& value)>;
  void Rewrite(const Change& change);

  // Keeps all that `changes` writes or, when it throws or the program dies on the way, nothing.
  void Transaction(const std::function<void()>& changes) { database_.Transaction(changes); }

 private:
  void Execute(const std::string& sql, std::initializer_list<engine::DbValue> values,
               const engine::Database::OnRow& onRow = {});

  engine::Database database_;
  int64_t writes_ = 0;
};

}  // namespace server
