// What something is about: the number of an order, the name of a person, several such ids. It can only be
// compared.
#pragma once
#include <functional>
#include <string_view>

namespace engine {

class Topic {
 public:
  Topic() = default;
  template <class... Ids>
  Topic(const Ids&... ids) {
    ((hash_ = (hash_ + 1) * 1000003 + Hash(ids)), ...);
  }
  friend bool operator==(Topic, Topic) = default;

 private:
  template <class Id>
  static size_t Hash(const Id& id) {
    if constexpr (std::is_same_v<Id, Topic>)
      return id.hash_;
    else if constexpr (std::is_convertible_v<const Id&, std::string_view>)
      return std::hash<std::string_view>()(id);
    else if constexpr (requires { id.begin(); }) {
      Topic all;
      for (const auto& one : id) all = {all, one};
      return all.hash_;
    } else
      return std::hash<Id>()(id);
  }

  size_t hash_ = 0;
};

// What a row of a list is about, by the id of its type. A type with another name for that has a function
// TopicOf of its own, or the list is told: a tap on a row is for the one that the player has seen there.
template <class Row>
Topic TopicOf(const Row& row) {
  if constexpr (std::is_pointer_v<Row>)
    return row ? TopicOf(*row) : Topic();
  else if constexpr (requires { std::hash<Row>()(row); })
    return row;
  else if constexpr (requires { Topic(row.id); })
    return row.id;
  else
    return row.id();
}

}  // namespace engine
