// What the server keeps of one owner: a record for each feature, by its type.
//
//   struct Mailbox {
//     std::vector<Letter> letters;
//     FIELDS(letters)
//   };
//   player.Get<Mailbox>().letters.size()           // to look
//   player.Edit<Mailbox>().letters.push_back(…);   // to change
//
// Whoever has no such record yet gets the class's default. It has FIELDS or is a message of the protocol, and
// no other record has its name.
#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Json.h"
#include "engine/core/Names.h"
#include "server/Store.h"

namespace server {

class Records {
 public:
  Records(Store& store, int64_t owner) : store_(store), owner_(owner) {}
  Records(const Records&) = delete;

  // Good until the end of the request.
  template <class T>
  const T& Get() {
    return *static_cast<T*>(Find<T>().value.get());
  }
  // The change stays when the request succeeds; see Realm::Do.
  template <class T>
  T& Edit() {
    Entry& entry = Find<T>();
    entry.edited = true;
    return *static_cast<T*>(entry.value.get());
  }

  // Forgets all of it, for good when the request succeeds.
  void Erase() { entries_.clear(), erased_ = true; }

  // Adds what has been edited, and goes back to what is stored.
  void Collect(std::vector<Store::Entry>& changes) const;
  void Settle(bool keep);

 private:
  struct Entry {
    std::string name;
    std::shared_ptr<void> value;
    std::string (*write)(const void* value);
    bool edited = false;
  };
  template <class T>
  static constexpr bool kMessage = requires(T message) {
    message.SerializeAsString();
  };
  template <class T>
  inline static const char kType = 0;

  template <class T>
  Entry& Find() {
    Entry& entry = entries_[&kType<T>];
    if (!entry.value) entry = Load<T>(std::string(engine::TypeName<T>()));
    return entry;
  }
  template <class T>
  Entry Load(std::string name) {
    auto value = std::make_shared<T>();
    if (const auto stored = erased_ ? std::nullopt : store_.Read(owner_, name)) {
      if constexpr (kMessage<T>) {
        if (!value->ParseFromString(*stored)) throw std::runtime_error(name + " can't be read");
      } else if (std::string error = engine::FromJson(*stored, *value, name); !error.empty()) {
        throw std::runtime_error(error);
      }
    }
    return {std::move(name), std::move(value), [](const void* value) {
              if constexpr (kMessage<T>)
                return static_cast<const T*>(value)->SerializeAsString();
              else
                return engine::ToJson(*static_cast<const T*>(value));
            }};
  }

  Store& store_;
  const int64_t owner_;
  std::map<const void*, Entry> entries_;
  bool erased_ = false;
};

}  // namespace server
