#include "engine/core/Database.h"
#include "engine/core/Lookup.h"

#include <filesystem>

#define SQLITE_HAS_CODEC  // or the header hides sqlite3_key
#include <sqlite3.h>

namespace engine {
namespace {

// Queries with lists differ by the lists' lengths, so there is no end to them.
constexpr size_t kMostStatements = 256;

int Bind(sqlite3_stmt* statement, int place, const DbValue& value) {
  if (const auto* whole = std::get_if<int64_t>(&value)) return sqlite3_bind_int64(statement, place, *whole);
  if (const auto* real = std::get_if<double>(&value)) return sqlite3_bind_double(statement, place, *real);
  if (const auto* text = std::get_if<std::string>(&value))
    return sqlite3_bind_text64(statement, place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
  return sqlite3_bind_null(statement, place);
}

DbValue Cell(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return int64_t(sqlite3_column_int64(statement, column));
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    default:
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
      return std::string(bytes, bytes + sqlite3_column_bytes(statement, column));
  }
}

}  // namespace

void Database::Close::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::string& file, std::string_view passphrase)
    : file_(file.empty() ? ":memory:" : file) {
  std::error_code error;  // shows when the file is opened
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), error);
  sqlite3* connection = nullptr;
  const int opened = sqlite3_open(file_.c_str(), &connection);
  connection_.reset(connection);
  if (opened != SQLITE_OK) Fail();
  if (!passphrase.empty() && sqlite3_key(connection, passphrase.data(), int(passphrase.size())) != SQLITE_OK)
    Fail();
  // A wrong passphrase shows only when something is read.
  Execute("SELECT count(*) FROM sqlite_master");
  // Each change is a short append; whoever finds the file after a crash reads the last whole state.
  Execute("PRAGMA journal_mode = WAL");
  Execute("PRAGMA synchronous = NORMAL");
}

void Database::Transaction(const std::function<void()>& changes) {
  Execute("SAVEPOINT changes");
  try {
    changes();
    Execute("RELEASE changes");
  } catch (...) {
    // Unchecked: after some errors SQLite has taken everything back by itself.
    sqlite3_exec(connection_.get(), "ROLLBACK TO changes; RELEASE changes", nullptr, nullptr, nullptr);
    throw;
  }
}

bool Database::HasTable(std::string_view name) {
  bool found = false;
  const DbValue values[] = {std::string(name)};
  Execute("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?", values,
          [&](auto) { found = true; });
  return found;
}

void Database::Execute(const std::string& sql, std::span<const DbValue> values, const OnRow& onRow) {
  // Until it is reset, a statement holds its lock on the file.
  const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> running(Prepared(sql), sqlite3_reset);
  sqlite3_stmt* statement = running.get();
  sqlite3_clear_bindings(statement);
  for (size_t i = 0; i < values.size(); ++i)
    if (Bind(statement, int(i) + 1, values[i]) != SQLITE_OK) Fail();

  std::vector<DbValue> cells;
  for (int result; (result = sqlite3_step(statement)) != SQLITE_DONE;) {
    if (result != SQLITE_ROW) Fail();
    if (!onRow) continue;
    cells.clear();
    for (int i = 0; i < sqlite3_column_count(statement); ++i) cells.push_back(Cell(statement, i));
    onRow(cells);
  }
}

int Database::Changes() const { return sqlite3_changes(connection_.get()); }

sqlite3_stmt* Database::Prepared(const std::string& sql) {
  if (const auto* known = FindValue(statements_, sql)) return known->get();
  if (statements_.size() == kMostStatements) statements_.clear();
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(connection_.get(), sql.c_str(), -1, &statement, nullptr) != SQLITE_OK) Fail();
  statements_[sql].reset(statement);
  return statement;
}

void Database::Fail() const {
  throw DatabaseError(fmt::format("{}: {}", file_, sqlite3_errmsg(connection_.get())));
}

}  // namespace engine
