/*
 * Reads and changes a variant without ever failing on the wrong kind. A getter returns what the
 * variant holds if the kind matches, else the caller's fallback or one of the shared constants
 * below, so a chain of lookups through missing members simply ends at kNull. The changing methods
 * replace a value of another kind by an empty container, which drops what it held.
 */
#include "engine/core/JsonValue.h"

namespace engine {

namespace {
const JsonValue kNull;
const std::string kNoText;
const JsonValue::List kNoItems;
const JsonValue::Object kNoMembers;
}  // namespace

bool JsonValue::Bool(bool otherwise) const {
  const bool* value = std::get_if<bool>(&value_);
  return value ? *value : otherwise;
}

int64_t JsonValue::Int(int64_t otherwise) const {
  if (const int64_t* value = std::get_if<int64_t>(&value_)) return *value;
  const double* value = std::get_if<double>(&value_);
  // An int64_t ends near 9.22e18, so the limit keeps the cast defined. NaN fails the comparison
  // and gives the fallback as well.
  return value && std::abs(*value) < 9e18 ? int64_t(*value) : otherwise;
}

double JsonValue::Number(double otherwise) const {
  if (const double* value = std::get_if<double>(&value_)) return *value;
  const int64_t* value = std::get_if<int64_t>(&value_);
  return value ? double(*value) : otherwise;
}

const std::string& JsonValue::Text() const {
  const std::string* value = std::get_if<std::string>(&value_);
  return value ? *value : kNoText;
}

const JsonValue::List& JsonValue::Items() const {
  const List* items = std::get_if<List>(&value_);
  return items ? *items : kNoItems;
}

const JsonValue::Object& JsonValue::Members() const {
  const Object* members = std::get_if<Object>(&value_);
  return members ? *members : kNoMembers;
}

const JsonValue& JsonValue::operator[](std::string_view name) const {
  const Object& members = Members();
  auto found = std::find_if(members.rbegin(), members.rend(), [&](const auto& m) { return m.first == name; });
  return found == members.rend() ? kNull : found->second;
}

const JsonValue& JsonValue::operator[](size_t index) const {
  return index < Items().size() ? Items()[index] : kNull;
}

JsonValue& JsonValue::Set(std::string_view name, JsonValue value) {
  const JsonValue& old = (*this)[name];
  // Comparing addresses tells a missing member from one that is present but null, which is
  // overwritten in place.
  if (&old == &kNull) return Append(name, std::move(value));
  return const_cast<JsonValue&>(old) = std::move(value);
}

JsonValue& JsonValue::Append(std::string_view name, JsonValue value) {
  if (!IsObject()) value_ = Object();
  return std::get<Object>(value_).emplace_back(std::string(name), std::move(value)).second;
}

// The reference returned lasts until the list grows again, since that may move its items.
JsonValue& JsonValue::Add(JsonValue value) {
  if (!IsList()) value_ = List();
  return std::get<List>(value_).emplace_back(std::move(value));
}

}  // namespace engine
