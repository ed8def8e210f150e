// A JSON document without a record of its own, read by hand:
//   for (const JsonValue& row : document["rows"].Items()) Use(row["id"].Int(), row["name"].Text());
// What is missing or of another kind reads as null, 0, false, "" or nothing. May also be a field of a record.
#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/FieldTypes.h"

namespace engine {

class JsonValue {
 public:
  using List = std::vector<JsonValue>;
  using Object = std::vector<std::pair<std::string, JsonValue>>;  // in the document's order

  JsonValue() = default;
  JsonValue(bool value) : value_(value) {}
  JsonValue(int value) : value_(int64_t(value)) {}
  JsonValue(int64_t value) : value_(value) {}
  JsonValue(double value) : value_(value) {}
  JsonValue(std::string value) : value_(std::move(value)) {}
  JsonValue(std::string_view value) : value_(std::string(value)) {}
  JsonValue(const char* value) : value_(std::string(value)) {}
  JsonValue(List items) : value_(std::move(items)) {}
  JsonValue(Object members) : value_(std::move(members)) {}

  bool IsNull() const { return Is<std::monostate>(); }
  bool IsBool() const { return Is<bool>(); }
  bool IsNumber() const { return Is<int64_t>() || Is<double>(); }
  bool IsWhole() const { return Is<int64_t>(); }
  bool IsText() const { return Is<std::string>(); }
  bool IsList() const { return Is<List>(); }
  bool IsObject() const { return Is<Object>(); }

  bool Bool(bool otherwise = false) const;
  int64_t Int(int64_t otherwise = 0) const;  // cuts a fraction off
  double Number(double otherwise = 0) const;
  const std::string& Text() const;

  const List& Items() const;
  const Object& Members() const;
  const JsonValue& operator[](std::string_view name) const;
  const JsonValue& operator[](size_t index) const;

  // Turns a value that isn't an object, or a list, into an empty one first.
  JsonValue& Set(std::string_view name, JsonValue value);  // returns the member
  JsonValue& Add(JsonValue value);                         // returns the new last item
  // Set without the search for a member of that name: for long objects. Of equal names the last one counts.
  JsonValue& Append(std::string_view name, JsonValue value);

  friend bool operator==(const JsonValue&, const JsonValue&) = default;

 private:
  template <class T>
  bool Is() const {
    return std::holds_alternative<T>(value_);
  }
  std::variant<std::monostate, bool, int64_t, double, std::string, List, Object> value_;
};

struct JsonValueType : ForeignType<JsonValueType> {};
template <>
struct FieldKind<JsonValue> {
  static constexpr JsonValueType type{};
};

}  // namespace engine
