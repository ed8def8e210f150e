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

void Store::Rewrite(const Change& change) {
  std::vector<int64_t> owners;
  Execute("SELECT DISTINCT owner FROM lists", {},
          [&](DbCells cells) { owners.push_back(std::get<int64_t>(cells[0])); });
  Transaction([&] {
    for (const int64_t owner : owners) {
      std::vector<std::tuple<std::string, Key, std::string>> changed;
      Execute("SELECT name, key, value FROM lists WHERE owner = ?", {owner}, [&](DbCells cells) {
        const auto &list = std::get<std::string>(cells[0]), &value = std::get<std::string>(cells[2]);
        if (std::string now = change(list, value); now != value)
          changed.emplace_back(list, cells[1], std::move(now));
      });
      for (auto& [list, key, value] : changed) Write({owner, list}, std::move(key), std::move(value));
    }
  });
}

void Store::Execute(const std::string& sql, std::initializer_list<engine::DbValue> values,
                    const engine::Database::OnRow& onRow) {
  database_.Execute(sql, values, onRow);
}

}  // namespace server
