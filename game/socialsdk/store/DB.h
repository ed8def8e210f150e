// The signed-in user's encrypted file, with a table for each kind of record. Reached as SocialSdk::Db().
//
// A record has FIELDS. The first is its key, or the first `kKeyFields`; it may add indexes in a
// `static void Index(DbTable<T>&)`. A table comes with its first row. While no file is open, nothing is found
// and nothing is written. What fails throws a DatabaseError.
#pragma once
#include <memory>
#include <typeindex>

#include "engine/core/DbTable.h"

namespace game {

class DB {
  template <class T>
  static constexpr size_t KeyFields() {
    if constexpr (requires { T::kKeyFields; }) return T::kKeyFields;
    return 1;
  }
  template <class T>
  using Table = DbTable<T, KeyFields<T>()>;

 public:
  // Closes, and opens that user's file. Throws when it is damaged or has another password.
  void New(const std::string& userId);
  void Close();
  bool IsOpen() const { return connection_ != nullptr; }

  static std::string FileOf(const std::string& userId);
  // The password of a user is their id, encoded with the settings "PasswordDesKey" and "PasswordDesIv". Files
  // that were written with other settings can't be read.
  static std::string PasswordOf(const std::string& userId);
  static std::string DesEncode(const std::string& text, std::string_view key, std::string_view iv);

  // All of the changes or none, and much faster than one by one.
  void Transaction(const std::function<void()>& changes);

  template <class T>
  bool IsTableExist() {
    return IsOpen() && (tables_.contains(typeid(T)) || connection_->HasTable(TypeName<T>()));
  }
  // Also adds the columns that it lacks. False while no file is open.
  template <class T>
  bool EnsureTableExists() {
    if (IsOpen()) Open<T>(*connection_, tables_);
    return IsOpen();
  }

  // Good until the file is closed.
  template <class T>
  const DbQuery<T>& Query() {
    return Present<T>();
  }
  // Get<LocalUser>({.userID = id})
  template <class T>
  std::optional<T> Get(const T& key) {
    return Present<T>().Get(key);
  }

  // Throws when there is a row with its key.
  template <class T>
  void InsertItem(const T& row) {
    if (IsOpen()) Open<T>(*connection_, tables_).Insert(row);
  }
  template <class T>
  void InsertOrReplace(const T& row) {
    if (IsOpen()) Open<T>(*connection_, tables_).Put(row);
  }
  template <class T>
  void InsertAll(const std::vector<T>& rows) {
    Transaction([&] {
      for (const T& row : rows) InsertItem(row);
    });
  }
  template <class T>
  void InsertOrReplaceAll(const std::vector<T>& rows) {
    Transaction([&] {
      for (const T& row : rows) InsertOrReplace(row);
    });
  }
  template <class T>
  void ReplaceAll(const std::vector<T>& rows) {
    Transaction([&] {
      DeleteAll<T>();
      InsertAll(rows);
    });
  }
  // These do nothing when there is no row with the record's key.
  template <class T>
  void UpdateItem(const T& row) {
    Present<T>().Update(row);
  }
  template <class T>
  void DeleteItem(const T& key) {
    Present<T>().Erase(key);
  }
  template <class T>
  void DeleteAll() {
    Present<T>().Delete();
  }

 private:
  using Tables = std::unordered_map<std::type_index, std::shared_ptr<void>>;

  template <class T>
  static Table<T>& Open(Database& database, Tables& tables) {
    if (const auto known = tables.find(typeid(T)); known != tables.end())
      return *static_cast<Table<T>*>(known->second.get());
    const auto table = std::make_shared<Table<T>>(database);
    if constexpr (requires { T::Index(*table); }) T::Index(*table);
    tables[typeid(T)] = table;
    return *table;
  }
  // One that is always empty stands in for a table that isn't there.
  template <class T>
  Table<T>& Present() {
    return IsTableExist<T>() ? Open<T>(*connection_, tables_) : Open<T>(nothing_, emptyTables_);
  }

  std::unique_ptr<Database> connection_;
  Database nothing_;
  Tables tables_, emptyTables_;
};

}  // namespace game
