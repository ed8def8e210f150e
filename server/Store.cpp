#include "server/Store.h"

namespace server {

using DbCells = std::span<engine::DbValue>;

Store::Store(const std::string& file) : database_(file) {
  Execute("CREATE TABLE IF NOT EXISTS lists (owner, name, key, value, PRIMARY KEY (owner, name, key))", {});
}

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

void Store::Write(const List& list, Key key, std::string value) {
  ++writes_;
  Execute("REPLACE INTO lists VALUES (?, ?, ?, ?)",
          {list.owner, list.name, std::move(key), std::move(value)});
}

void Store::Erase(const List& list, Key key) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ? AND name = ? AND key = ?", {list.owner, list.name, key});
}

void Store::Erase(const List& list, int64_t from, int64_t to) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ? AND name = ? AND key BETWEEN ? AND ?",
          {list.owner, list.name, from, to});
}

void Store::EraseAllOf(int64_t owner) {
  ++writes_;
  Execute("DELETE FROM lists WHERE owner = ?", {owner});
}

void Store::Rewrite(const std::function<bool(Key& key, std::string& value)>& change) {
  struct Changed {
    std::string list;
    Key before, key;
    std::string value;
  };
  std::vector<int64_t> owners;
  Execute("SELECT DISTINCT owner FROM lists", {},
          [&](DbCells cells) { owners.push_back(std::get<int64_t>(cells[0])); });
  Transaction([&] {
    for (const int64_t owner : owners) {
      std::vector<Changed> rows;
      Execute("SELECT name, key, value FROM lists WHERE owner = ?", {owner}, [&](DbCells cells) {
        Changed row{std::get<std::string>(cells[0]), cells[1], cells[1], std::get<std::string>(cells[2])};
        if (change(row.key, row.value)) rows.push_back(std::move(row));
      });
      for (const Changed& row : rows) Erase({owner, row.list}, row.before);
      for (Changed& row : rows) Write({owner, row.list}, std::move(row.key), std::move(row.value));
    }
  });
}

void Store::Execute(const std::string& sql, std::initializer_list<engine::DbValue> values,
                    const engine::Database::OnRow& onRow) {
  database_.Execute(sql, values, onRow);
}

}  // namespace server
