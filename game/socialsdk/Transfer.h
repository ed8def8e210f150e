// Copies between messages of the protocol and records with FIELDS, in any direction:
//
//   LocalUser user = Transfer::Adapt<LocalUser>(userInfo);
//   Transfer::Adapt(message, msgData);
//
// A number, bool or text goes to the field of the same name, in whatever letter case, and of the same type.
// An enumeration counts as a signed 32-bit number; bytes are no text. All else stays as it is.
#pragma once
#include <google/protobuf/message.h>

#include "engine/core/Fields.h"

namespace game {

class Transfer {
 public:
  template <class From, class To>
  static To& Adapt(const From& source, To& destination) {
    Copy(SideOf(source), SideOf(destination));
    return destination;
  }
  template <class To, class From>
  static To Adapt(const From& source) {
    To destination;
    Adapt(source, destination);
    return destination;
  }
  template <class To, class List>
  static std::vector<To> AdaptAll(const List& sources) {
    std::vector<To> all;
    for (const auto& source : sources) Adapt(source, all.emplace_back());
    return all;
  }

  // A record with its fields, or else a message.
  struct Side {
    const Record* record;
    void* object;
  };

 private:
  template <class T>
  static Side SideOf(const T& object) {
    T* address = const_cast<T*>(&object);  // a source is only read
    if constexpr (std::is_base_of_v<google::protobuf::Message, T>)
      return {nullptr, static_cast<google::protobuf::Message*>(address)};
    else
      return {&RecordOf<T>(), address};
  }
  static void Copy(Side from, Side to);
};

}  // namespace game
