#include "server/Store.h"

#include <filesystem>
#include <stdexcept>

#include <sqlite3.h>

namespace server {

void Store::Close::operator()(sqlite3* database) const { sqlite3_close(database); }
void Store::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

void Store::Fail() {
  throw std::runtime_error(std::string("the server's store: ") + sqlite3_errmsg(database_.get()));
}

Store::Store(const std::string& file) {
  if (const auto folder = std::filesystem::path(file).parent_path(); !folder.empty())
    std::filesystem::create_directories(folder);
  sqlite3* database = nullptr;
  const int opened = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &database);
  database_.reset(database);
  if (opened != SQLITE_OK) Fail();
  // Each change is a short append; whoever finds the file after a crash reads the last whole state.
  Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;");
  Execute(
      "CREATE TABLE IF NOT EXISTS records (owner INTEGER, name TEXT, value BLOB, PRIMARY KEY (owner, name))");
  read_ = Prepare("SELECT value FROM records WHERE owner = ? AND name = ?");
  write_ = Prepare("REPLACE INTO records VALUES (?, ?, ?)");
  erase_ = Prepare("DELETE FROM records WHERE owner = ?");
}

std::optional<std::string> Store::Read(int64_t owner, std::string_view name) {
  sqlite3_reset(read_.get());
  sqlite3_bind_int64(read_.get(), 1, owner);
  sqlite3_bind_text64(read_.get(), 2, name.data(), name.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
  const int found = sqlite3_step(read_.get());
  if (found == SQLITE_DONE) return std::nullopt;
  if (found != SQLITE_ROW) Fail();
  const auto* bytes = static_cast<const char*>(sqlite3_column_blob(read_.get(), 0));
  return std::string(bytes, static_cast<size_t>(sqlite3_column_bytes(read_.get(), 0)));
}

void Store::Write(const std::vector<Entry>& entries) {
  if (entries.empty()) return;
  sqlite3_reset(read_.get());
  Execute("BEGIN");
  try {
    for (const Entry& entry : entries) Write(entry);
    Execute("COMMIT");
  } catch (...) {
    sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

void Store::Write(const Entry& entry) {
  sqlite3_stmt* statement = entry.name.empty() ? erase_.get() : write_.get();
  sqlite3_bind_int64(statement, 1, entry.owner);
  if (!entry.name.empty()) {
    sqlite3_bind_text64(statement, 2, entry.name.data(), entry.name.size(), SQLITE_STATIC, SQLITE_UTF8);
    sqlite3_bind_blob64(statement, 3, entry.value.data(), entry.value.size(), SQLITE_STATIC);
  }
  const int done = sqlite3_step(statement);
  if (sqlite3_reset(statement); done != SQLITE_DONE) Fail();
}

Store::Statement Store::Prepare(const char* text) {
  sqlite3_stmt* statement = nullptr;
  if (sqlite3_prepare_v2(database_.get(), text, -1, &statement, nullptr) != SQLITE_OK) Fail();
  return Statement(statement);
}

void Store::Execute(const char* text) {
  if (sqlite3_exec(database_.get(), text, nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

}  // namespace server
