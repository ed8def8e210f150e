// What the server keeps of one owner: a record for each feature, by its type.
//
//   struct Garden {
//     std::vector<Bed> beds;
//     FIELDS(beds)
//   };
//   player.Get<Garden>().beds.size()           // to look
//   player.Edit<Garden>().beds.push_back(…);   // to change
//
// A record type needs FIELDS, or is a protobuf message. Its name and those of its fields are what the
// database knows it by: see tests/server/StoredTypesTest.cpp. An owner's first record is T(Owner) if T has
// that constructor, else T(). Each change writes the whole record: what grows without end belongs in a Table.
// T::Loaded(), if there is one, is called after reading, to drop what has left the sheets since.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/Table.h"

namespace server {

struct Owner {
  int id = 0;  // of a player; 0 is the world
  // Ids of units, products and the like are counted on from here, so no two owners share one.
  int64_t FirstId() const { return id * int64_t(1'000'000'000); }
};

class Records {
 public:
  // Enters itself into `edited` with its first change, until that is settled.
  Records(Store& store, Owner owner, std::vector<Records*>& edited)
      : store_(store), owner_(owner), edited_(edited) {}
  Records(const Records&) = delete;

  // Good until the end of the request.
  template <class T>
  const T& Get() {
    return *static_cast<T*>(Find<T>().value.get());
  }
  // The change stays when the request succeeds; see Realm::Do.
  template <class T>
  T& Edit() {
    return Edit<T>(kPresent);
  }

  // Some records begin anew at times: the goods of the day, the orders on a neighbour's board. Whoever was in
  // a tunnel meanwhile, or is a moment late, still gets what they have seen. For that, Keep puts the record
  // aside just before it is changed, and EditSeen finds the newest one that has what is asked for, or null.
  // The last few are kept.
  template <class T>
  void Keep() {
    const Entry& entry = Find<T>();
    KeepFormer(entry.name, entry.pack(entry.value.get()));
  }
  template <class T, class Has>
  T* EditSeen(const Has& has) {
    if (has(Get<T>())) return &Edit<T>();
    for (const int64_t row : FormerRows(std::string(kStoredName<T>)))
      if (has(*static_cast<const T*>(Find<T>(row).value.get()))) return &Edit<T>(row);
    return nullptr;
  }

  // The owner's rows of that type. Each `part` is a list of its own: one for each conversation, say.
  template <class T, class Key = int64_t>
  Table<T, Key> RowsOf(std::string_view part = "") {
    return {store_, {owner_.id, std::string(kStoredName<T>).append("/").append(part)}};
  }

  // Forgets all records and rows, for good when the request succeeds.
  void Erase();

  // Stores what has been edited; then keeps it, or goes back to what was stored before.
  void Write();
  void Settle(bool keep);
  // Forgets what is in memory, so that it is read from the database again. Only between two requests.
  void Reread() { entries_.clear(); }

 private:
  struct Entry {
    std::string name;
    std::shared_ptr<void> value;
    std::string (*pack)(const void* value);
    bool edited = false;
  };
  static constexpr int64_t kPresent = 0;  // the row of a record; former ones are in those after it
  template <class T>
  inline static const char kType = 0;

  template <class T>
  T& Edit(int64_t row) {
    Entry& entry = Find<T>(row);
    entry.edited = true;
    NoteChange();
    return *static_cast<T*>(entry.value.get());
  }
  template <class T>
  Entry& Find(int64_t row = kPresent) {
    Entry& entry = entries_[{&kType<T>, row}];
    if (entry.value) return entry;
    entry.name = kStoredName<T>;
    entry.pack = [](const void* value) { return Pack(*static_cast<const T*>(value)); };
    if (const auto stored = store_.Read({owner_.id, entry.name}, row)) {
      const auto value = std::make_shared<T>(Unpack<T>(*stored, entry.name));
      if constexpr (requires { value->Loaded(); }) value->Loaded();
      entry.value = value;
    } else if constexpr (std::is_constructible_v<T, Owner>) {
      entry.value = std::make_shared<T>(owner_);
    } else {
      entry.value = std::make_shared<T>();
    }
    return entry;
  }
  void NoteChange();
  void KeepFormer(const std::string& name, const std::string& packed);
  std::vector<int64_t> FormerRows(const std::string& name);  // the newest first

  Store& store_;
  const Owner owner_;
  std::vector<Records*>& edited_;
  std::map<std::pair<const void*, int64_t>, Entry> entries_;  // by type and row
  bool isChanged_ = false, isErased_ = false;
};

}  // namespace server
