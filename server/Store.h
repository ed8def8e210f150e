// Values on disk, by owner and name. Main thread only.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

class Store {
 public:
  // One without a name takes everything of its owner away.
  struct Entry {
    int64_t owner;
    std::string name = {};
    std::string value = {};
  };

  // Without a file it forgets all with its end. Throws std::runtime_error when the file can't be used.
  explicit Store(const std::string& file = "");

  std::optional<std::string> Read(int64_t owner, std::string_view name);
  // All of them or, when it throws or the program dies on the way, none.
  void Write(const std::vector<Entry>& entries);

 private:
  struct Close {
    void operator()(sqlite3* database) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  using Statement = std::unique_ptr<sqlite3_stmt, Close>;
  Statement Prepare(const char* text);
  void Execute(const char* text);
  void Write(const Entry& entry);
  [[noreturn]] void Fail();

  std::unique_ptr<sqlite3, Close> database_;
  Statement read_, write_, erase_;
};

}  // namespace server
