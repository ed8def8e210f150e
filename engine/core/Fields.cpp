/*
 * Walks the constant descriptions of field types at run time, to build the tables of fields and to
 * copy values between records. Append pairs the text of the names with the fields that Describe
 * has measured, and Find looks them up. CopyFields matches the fields of two records and hands
 * each pair to CopyValue, which goes down through lists, maps and pointers and returns to
 * CopyFields for nested records.
 */
#include "engine/core/Fields.h"

#include "engine/core/JsonValue.h"
#include "engine/core/Numbers.h"

namespace engine {

namespace {

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

bool SameButForCase(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return Lower(x) == Lower(y); });
}

// A C++ type has one description object, so equal addresses mean the same type. Otherwise only
// integers match, by size and sign: an int and an enumeration based on int do, but not an int and
// a uint32_t, nor a float and a double.
bool SameType(const FieldType* a, const FieldType* b) {
  if (a == b) return true;
  if (a->kind != b->kind) return false;
  return a->kind == FieldType::Kind::Int && a->size == b->size && a->isSigned == b->isSigned;
}

void CopyValue(const FieldType& type, const void* from, void* to) {
  using Kind = FieldType::Kind;
  switch (type.kind) {
    case Kind::Bool:
      *static_cast<bool*>(to) = *static_cast<const bool*>(from);
      break;
    case Kind::Int:
    case Kind::Float:
      std::memcpy(to, from, type.size);
      break;
    case Kind::Text:
      *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
      break;
    case Kind::Record: {
      const Record& record = static_cast<const RecordType&>(type).record();
      CopyFields(record, from, record, to);
      break;
    }
    case Kind::List: {
      const auto& list = static_cast<const ListType&>(type);
      // Since add appends, the old elements must go first. A fixed list is overwritten in place.
      if (!list.fixed) list.clear(to);
      for (size_t i = 0, count = list.count(from); i < count; ++i)
        CopyValue(*list.element, list.at(const_cast<void*>(from), i),
                  list.fixed ? list.at(to, i) : list.add(to));
      break;
    }
    case Kind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      map.clear(to);
      std::pair target{&map, to};
      // The visitor is a plain function pointer and can't capture, so the target travels through
      // context. Keys go over as text, and at makes the slot for each.
      map.each(from, &target, [](void* context, std::string_view key, const void* value) {
        auto [map, to] = *static_cast<decltype(target)*>(context);
        CopyValue(*map->value, value, map->at(to, key));
      });
      break;
    }
    case Kind::Pointer: {
      const auto& pointer = static_cast<const PointerType&>(type);
      // The value is copied into a newly made one, so even a shared_ptr gets its own instead of
      // sharing.
      if (const void* value = pointer.get(from))
        CopyValue(*pointer.value, value, pointer.make(to));
      else
        pointer.clear(to);
      break;
    }
    case Kind::Foreign:
      // Other foreign fields of the target stay as they were.
      if (type.As<JsonValueType>()) *static_cast<JsonValue*>(to) = *static_cast<const JsonValue*>(from);
      break;
  }
}

// The fields of a record type that doesn't declare them itself.
template <class T, class... F>
const Record& ListedHere(const char* names, F T::*... fields) {
  static const Record record =
      Record::Of(T{}, [&](const T& sample, Record& out) { out.Add(names, sample.*fields...); });
  return record;
}

}  // namespace

const RecordType FieldKind<Vec2>::type{
    {FieldType::Kind::Record}, []() -> const Record& { return ListedHere("x, y", &Vec2::x, &Vec2::y); }};
const RecordType FieldKind<Vec3>::type{{FieldType::Kind::Record}, []() -> const Record& {
                                         return ListedHere("x, y, z", &Vec3::x, &Vec3::y, &Vec3::z);
                                       }};
const RecordType FieldKind<IVec3>::type{{FieldType::Kind::Record}, []() -> const Record& {
                                          return ListedHere("x, y, z", &IVec3::x, &IVec3::y, &IVec3::z);
                                        }};
const RecordType FieldKind<Color>::type{
    {FieldType::Kind::Record},
    []() -> const Record& { return ListedHere("r, g, b, a", &Color::r, &Color::g, &Color::b, &Color::a); }};

const Field* Record::Find(std::string_view name) const {
  for (const Field& field : fields_)
    if (field.name == name) return &field;
  // Only after no exact match, so that id and ID can both be fields.
  for (const Field& field : fields_)
    if (SameButForCase(field.name, name)) return &field;
  return nullptr;
}

// Names are views into the given text, which must outlive the record, as literals do. In the text
// id, Named("costList", costs) the first name ends at 2 and the next starts at 4. There the depth
// of 1 hides the inner comma, and the name costList that Describe has set stays.
void Record::Append(std::string_view names, std::span<const Field> fields) {
  size_t start = 0;
  for (Field field : fields) {
    // Commas inside Named("...", x) separate nothing.
    size_t end = start;
    for (int depth = 0; end < names.size() && (depth || names[end] != ','); ++end)
      depth += names[end] == '(' ? 1 : names[end] == ')' ? -1 : 0;
    if (field.name.empty()) field.name = names.substr(start, end - start);
    fields_.push_back(field);
    start = std::min(names.find_first_not_of(", ", end), names.size());
  }
}

// Fields of the target without a partner keep their values.
void CopyFields(const Record& fromType, const void* from, const Record& toType, void* to) {
  for (const Field& target : toType.Fields())
    for (const Field& source : fromType.Fields())
      if (source.name == target.name && SameType(source.type, target.type))
        CopyValue(*source.type, source.In(from), target.In(to));
}

std::optional<int64_t> ParseKey(std::string_view text) { return ParseNumber<int64_t>(text); }

}  // namespace engine
