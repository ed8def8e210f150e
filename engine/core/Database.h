// An SQLite file, encrypted when it has a passphrase, whose tables are records with FIELDS:
//
//   Database database(file, passphrase);
//   DbTable<Letter> letters(database);                   // the first field is the key
//   database.Transaction([&] { for (const Letter& letter : arrived) letters.Put(letter); });
//   auto newest = letters.Where(&Letter::sender, id).OrderByDescending(&Letter::time).Take(20).All();
//
// Columns are whole numbers, enumerations, bools, fractions and strings. Values never become part of the SQL.
// Whatever fails throws a DatabaseError. One thread at a time; a database outlives its tables and queries.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

struct DatabaseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What a cell holds.
using DbValue = std::variant<std::monostate, int64_t, double, std::string>;

class Database {
 public:
  // Makes the file and its folder when they are missing; without a file it forgets all with its end. Also
  // throws when the file is no database or has another passphrase.
  explicit Database(const std::string& file = "", std::string_view passphrase = "");

  // Keeps all that `changes` writes or, when it throws or the program dies on the way, nothing. May be
  // nested.
  void Transaction(const std::function<void()>& changes);
  bool HasTable(std::string_view name);

  // One statement with a "?" for each value. `onRow` must not use the database.
  using OnRow = std::function<void(std::span<DbValue> cells)>;
  void Execute(const std::string& sql, std::span<const DbValue> values = {}, const OnRow& onRow = {});
  // How many rows the last statement that writes has touched.
  int Changes() const;

 private:
  struct Close {
    void operator()(sqlite3* connection) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  sqlite3_stmt* Prepared(const std::string& sql);
  [[noreturn]] void Fail() const;

  std::string file_;
  std::unique_ptr<sqlite3, Close> connection_;
  std::unordered_map<std::string, std::unique_ptr<sqlite3_stmt, Close>> statements_;
};

}  // namespace engine
