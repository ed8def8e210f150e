// What grows without end, such as letters, messages and accounts: each in a row of its own on disk, so that
// one more costs the same however many there are.
//
//   player.RowsOf<Letter>().Put(number, letter);
//   world.RowsOf<Message>(conversation).Read({.to = before, .limit = 20, .backwards = true});
//   world.RowsOf<Token, std::string>().Find(digest);
//
// A row has FIELDS or is a message of the protocol. What is written can be read at once, and is undone with
// the request; see Realm::Do. Rows come as copies: Put one back to change it.
#pragma once
#include <map>
#include <stdexcept>

#include "engine/core/Json.h"
#include "engine/core/Names.h"
#include "game/rules/Moment.h"
#include "server/Store.h"

namespace google::protobuf {
class Descriptor;
}

namespace server {

// Records and rows as they are stored.
template <class T>
concept IsMessage = requires(T message) { message.SerializeAsString(); };

// What each name in the database stands for. A name that is missing here holds what players have lost.
struct StoredType {
  const engine::FieldType* fields = nullptr;
  const google::protobuf::Descriptor* (*message)() = nullptr;  // in place of fields
};
std::multimap<std::string_view, StoredType>& StoredTypes();  // filled before main()

template <class T>
inline const std::string_view kStoredName = [] {
  StoredType type;
  if constexpr (IsMessage<T>)
    type.message = &T::descriptor;
  else
    type.fields = &engine::FieldKind<T>::type;
  return StoredTypes().emplace(engine::TypeName<T>(), type)->first;
}();

template <class T>
std::string Pack(const T& value) {
  if constexpr (IsMessage<T>)
    return value.SerializeAsString();
  else
    return engine::ToJson(value);
}

template <class T>
T Unpack(const std::string& bytes, const std::string& name) {
  T value;
  if constexpr (IsMessage<T>) {
    if (!value.ParseFromString(bytes)) throw std::runtime_error(name + " can't be read");
  } else if (std::string error = engine::FromJson(bytes, value, name); !error.empty()) {
    throw std::runtime_error(error);
  }
  return value;
}

// Key is int64_t or std::string.
template <class T, class Key = int64_t>
class Table {
 public:
  Table(Store& store, Store::List list) : store_(store), list_(std::move(list)) {}

  std::optional<T> Find(const Key& key) const {
    const std::optional<std::string> bytes = store_.Read(list_, key);
    return bytes ? std::optional(Unpack<T>(*bytes, list_.name)) : std::nullopt;
  }
  bool Has(const Key& key) const { return store_.Read(list_, key).has_value(); }
  int Count() const { return store_.Count(list_); }

  // In place of the row with that key, if there is one.
  void Put(const Key& key, const T& row) { store_.Write(list_, key, Pack(row)); }
  void Erase(const Key& key) { store_.Erase(list_, key); }
  void EraseEqual(const T& row) { store_.EraseValue(list_, Pack(row)); }

  // The rest is for rows with numbers.
  std::vector<int64_t> Keys() const {
    std::vector<int64_t> keys;
    for (const auto& [key, bytes] : store_.Read(list_, Stretch())) keys.push_back(key);
    return keys;
  }
  std::vector<std::pair<int64_t, T>> Read(const Stretch& stretch = {}) const {
    std::vector<std::pair<int64_t, T>> rows;
    for (const auto& [key, bytes] : store_.Read(list_, stretch))
      rows.emplace_back(key, Unpack<T>(bytes, list_.name));
    return rows;
  }
  // The highest number; 0 when there are no rows.
  int64_t Last() const {
    const auto last = store_.Read(list_, Stretch{.limit = 1, .backwards = true});
    return last.empty() ? 0 : last.front().first;
  }
  void EraseUpTo(int64_t last) { store_.Erase(list_, Stretch().from, last); }
  void Clear() { EraseUpTo(Stretch().to); }

 private:
  Store& store_;
  const Store::List list_;
};

}  // namespace server
