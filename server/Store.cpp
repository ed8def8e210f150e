/*
 * Keeps values in one database table, addressed by owner, list name and key. Triggers add up the
 * bytes of each keeper in a second table, so the methods that write or erase don't count anything
 * themselves. A row's keeper is set when it is inserted and may differ from its owner. Methods
 * that change rows also raise writes_, Rewrite by way of Write.
 */
#include "server/Store.h"

namespace server {

using DbCells = std::span<engine::DbValue>;

namespace {

// What each keeper has is summed up by the database itself, so no way of writing forgets it.
constexpr const char* kSums[] = {
    "CREATE TABLE kept (keeper PRIMARY KEY, bytes)",
    R"(CREATE TRIGGER row_added AFTER INSERT ON lists BEGIN
         INSERT OR IGNORE INTO kept VALUES (new.keeper, 0);
         UPDATE kept SET bytes = bytes + length(CAST(new.value AS BLOB)) WHERE keeper = new.keeper;
       END)",
    R"(CREATE TRIGGER row_changed AFTER UPDATE OF value ON lists BEGIN
         UPDATE kept SET bytes = bytes + length(CAST(new.value AS BLOB)) - length(CAST(old.value AS BLOB))
         WHERE keeper = old.keeper;
       END)",
    R"(CREATE TRIGGER row_erased AFTER DELETE ON lists BEGIN
         UPDATE kept SET bytes = bytes - length(CAST(old.value AS BLOB)) WHERE keeper = old.keeper;
       END)",
};

}  // namespace

Store::Store(const std::string& file) : database_(file) {
  // Made without the keeper column even in a new file, so that new and old files take the same
  // steps below.
  Execute("CREATE TABLE IF NOT EXISTS lists (owner, name, key, value, PRIMARY KEY (owner, name, key))", {});
  if (database_.HasTable("kept")) return;
  // The file is new, or of a version that counted nothing.
  Transaction([this] {
    // The column comes last, and Write relies on that: its INSERT names no columns.
    Execute("ALTER TABLE lists ADD COLUMN keeper", {});
    Execute("UPDATE lists SET keeper = owner", {});
    for (const char* sql : kSums) Execute(sql, {});
    // The triggers see only later changes, so the rows that are already there are summed up once
    // here. All of this is one transaction because the table "kept" is the mark that the work is
    // done.
    Execute("INSERT INTO kept SELECT keeper, sum(length(CAST(value AS BLOB))) FROM lists GROUP BY keeper",
            {});
  });
}

// Nothing is returned when there is no such row, which differs from a row with an empty text.
std::optional<std::string> Store::Read(const List& list, Key key) {
  std::optional<std::string> value;
  Execute("SELECT value FROM lists WHERE owner = ? AND name = ? AND key = ?", {list.owner, list.name, key},
          [&](DbCells cells) { value = std::get<std::string>(std::move(cells[0])); });
  return value;
}

std::vector<std::pair<int64_t, std::string>> Store::Read(const List& list, const Stretch& stretch) {
  const std::string select =
      "SELECT key, value FROM lists WHERE owner = ? AND name = ? AND key BETWEEN ? AND ?";
  std::vector<std::pair<int64_t, std::string>> rows;
  // Both ends of the stretch belong to it. With keys 1, 2 and 5, a stretch from 2 to 5 with limit
  // 1 gives 2, or 5 when read backwards. A negative limit becomes 0, since SQLite would take it
  // for no limit.
  Execute(select + (stretch.backwards ? " ORDER BY key DESC LIMIT ?" : " ORDER BY key LIMIT ?"),
          {list.owner, list.name, stretch.from, stretch.to, int64_t(std::max(0, stretch.limit))},
          [&](DbCells cells) {
            rows.emplace_back(std::get<int64_t>(cells[0]), std::get<std::string>(std::move(cells[1])));
          });
  return rows;
}

int Store::Count(const List& list) {
  int count = 0;
  Execute("SELECT count(*) FROM lists WHERE owner = ? AND name = ?", {list.owner, list.name},
          [&](DbCells cells) { count = int(std::get<int64_t>(cells[0])); });
  return count;
}

void Store::Write(const List& list, const Key& key, const std::string& value) {
  ++writes_;
  Execute("UPDATE lists SET value = ? WHERE owner = ? AND name = ? AND key = ?",
          {value, list.owner, list.name, key});
  // Has to follow the UPDATE directly, as it tells whether a row was there. An existing row keeps
  // its keeper, and the trigger counts the difference: 8 bytes in place of 5 add 3. A new row goes
  // to `keeper`, or to the list's owner when that is 0.
  if (database_.Changes() == 0)
    Execute("INSERT INTO lists VALUES (?, ?, ?, ?, ?)",
            {list.owner, list.name, key, value, keeper ? keeper : list.owner});
}

void Store::Erase(const List& list, Key key) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ? AND name = ? AND key = ?", {list.owner, list.name, key});
}

// Erases both ends too: from 2 to 5 takes the keys 2 and 5 with it.
void Store::Erase(const List& list, int64_t from, int64_t to) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ? AND name = ? AND key BETWEEN ? AND ?",
          {list.owner, list.name, from, to});
}

// Erases every row of the list that holds this value, whatever its key.
void Store::EraseValue(const List& list, std::string value) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ? AND name = ? AND value = ?",
          {list.owner, list.name, std::move(value)});
}

// Takes all lists of the owner. The bytes come off each row's own keeper, who may be somebody
// else.
void Store::EraseAllOf(int64_t owner) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ?", {owner});
}

int64_t Store::KeptFor(int64_t keeper) {
  // Stays 0 for a keeper who has no row in "kept".
  int64_t bytes = 0;
  Execute("SELECT bytes FROM kept WHERE keeper = ?", {keeper},
          [&](DbCells cells) { bytes = std::get<int64_t>(cells[0]); });
  return bytes;
}

void Store::Rewrite(const Change& change) {
  std::vector<int64_t> owners;
  Execute("SELECT DISTINCT owner FROM lists", {},
          [&](DbCells cells) { owners.push_back(std::get<int64_t>(cells[0])); });
  Transaction([&] {
    for (const int64_t owner : owners) {
      // Changes are gathered first and written after the SELECT has ended, so that the table isn't
      // altered while it is being read. Going owner by owner, only one owner's changed values are
      // in memory at a time.
      std::vector<std::tuple<std::string, Key, std::string>> changed;
      Execute("SELECT name, key, value FROM lists WHERE owner = ?", {owner}, [&](DbCells cells) {
        const auto &list = std::get<std::string>(cells[0]), &value = std::get<std::string>(cells[2]);
        // Values that come back the same aren't written, so they don't raise writes_.
        if (std::string now = change(list, value); now != value)
          changed.emplace_back(list, cells[1], std::move(now));
      });
      for (auto& [list, key, value] : changed) Write({owner, list}, key, value);
    }
  });
}

void Store::Execute(const std::string& sql, std::initializer_list<engine::DbValue> values,
                    const engine::Database::OnRow& onRow) {
  database_.Execute(sql, values, onRow);
}

}  // namespace server
