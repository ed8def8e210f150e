// What the fields of records are made of, without their C++ types: constant descriptions that JSON and the
// other readers and writers walk. To declare records, see Fields.h.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Record;
template <class T>
const Record& RecordOf();

struct FieldType {
  enum class Kind : uint8_t { Bool, Int, Float, Text, Record, List, Map, Pointer, Foreign };
  Kind kind;
  uint8_t size = 0;                        // Int and Float: bytes
  bool isSigned = false;                   // Int
  const std::type_info* family = nullptr;  // Foreign

  // This description as a D, when the field is of that foreign family; else null.
  template <class D>
  const D* As() const {
    return family && *family == typeid(D) ? static_cast<const D*>(this) : nullptr;
  }
};

struct RecordType : FieldType {
  const Record& (*record)();
};

struct ListType : FieldType {
  const FieldType* element;
  bool fixed;  // std::array: always of the same length
  size_t (*count)(const void* list);
  void* (*at)(void* list, size_t index);
  void* (*add)(void* list);  // the new last element; not for fixed lists
  void (*clear)(void* list);
};

struct MapType : FieldType {
  using Visit = void (*)(void* context, std::string_view key, const void* value);
  const FieldType* value;
  void* (*at)(void* map, std::string_view key);  // made when missing; null when key isn't such a number
  void (*each)(const void* map, void* context, Visit visit);
  void (*clear)(void* map);
};

// Optional values and owning pointers.
struct PointerType : FieldType {
  const FieldType* value;
  const void* (*get)(const void* pointer);  // null when empty
  void* (*make)(void* pointer);             // a new default value in place of what was there
  void (*clear)(void* pointer);
};

// The base of descriptions of classes that only their owners know, such as the parts of views:
//   struct PartType : ForeignType<PartType> { void (*bind)(void* part, Widget* widget); };
//   template <class T> struct engine::FieldKind<Part<T>> { static constexpr PartType type{{},
//   &Part<T>::Bind}; };
// JSON and copies pass such fields over.
template <class D>
struct ForeignType : FieldType {
  constexpr ForeignType() : FieldType{Kind::Foreign, 0, false, &typeid(D)} {}
};

// FieldKind<T>::type describes fields of type T. Without a fitting one below, T can't be a field.
template <class T>
struct FieldKind;

template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct FieldKind<T> {
  static constexpr FieldType::Kind kKind = std::is_same_v<T, bool>       ? FieldType::Kind::Bool
                                           : std::is_floating_point_v<T> ? FieldType::Kind::Float
                                                                         : FieldType::Kind::Int;
  static constexpr FieldType type{kKind, sizeof(T), T(-1) < T(0)};
};

template <>
struct FieldKind<std::string> {
  static constexpr FieldType type{FieldType::Kind::Text};
};

template <class T>
requires requires(const T& record, Record& out) { record.ListFields(out); }
struct FieldKind<T> {
  static constexpr RecordType type{{FieldType::Kind::Record}, &RecordOf<T>};
};

template <class T>
struct FieldKind<std::vector<T>> {
  using List = std::vector<T>;
  static size_t Count(const void* list) { return static_cast<const List*>(list)->size(); }
  static void* At(void* list, size_t i) { return static_cast<List*>(list)->data() + i; }
  static void* Add(void* list) { return &static_cast<List*>(list)->emplace_back(); }
  static void Clear(void* list) { static_cast<List*>(list)->clear(); }
  static constexpr ListType type{{FieldType::Kind::List}, &FieldKind<T>::type, false, Count, At, Add, Clear};
};

template <class T, size_t N>
struct FieldKind<std::array<T, N>> {
  static size_t Count(const void*) { return N; }
  static void* At(void* list, size_t i) { return static_cast<T*>(list) + i; }
  static constexpr ListType type{
      {FieldType::Kind::List}, &FieldKind<T>::type, true, Count, At, nullptr, nullptr};
};

// The number that a key spells.
std::optional<int64_t> ParseKey(std::string_view text);

template <class M, class K, class V>
struct MapFieldKind {
  static void* At(void* map, std::string_view key) {
    if constexpr (std::is_same_v<K, std::string>)
      return Slot(*static_cast<M*>(map), K(key));
    else {
      const std::optional<int64_t> number = ParseKey(key);
      if (!number || int64_t(K(*number)) != *number) return nullptr;
      return Slot(*static_cast<M*>(map), K(*number));
    }
  }
  static void Each(const void* map, void* context, MapType::Visit visit) {
    for (const auto& [key, value] : *static_cast<const M*>(map)) {
      if constexpr (std::is_same_v<K, std::string>)
        visit(context, key, &value);
      else
        visit(context, std::to_string(int64_t(key)), &value);
    }
  }
  static void Clear(void* map) { static_cast<M*>(map)->clear(); }
  static constexpr MapType type{{FieldType::Kind::Map}, &FieldKind<V>::type, At, Each, Clear};

 private:
  static V* Slot(M& map, K key) {
    if constexpr (requires { map.try_emplace(key); })
      return &map[std::move(key)];
    else {
      for (auto& [known, value] : map)
        if (known == key) return &value;
      return &map.emplace_back(std::move(key), V()).second;
    }
  }
};
template <class K, class V>
struct FieldKind<std::map<K, V>> : MapFieldKind<std::map<K, V>, K, V> {};
template <class K, class V>
struct FieldKind<std::unordered_map<K, V>> : MapFieldKind<std::unordered_map<K, V>, K, V> {};
template <class K, class V>
struct FieldKind<std::vector<std::pair<K, V>>> : MapFieldKind<std::vector<std::pair<K, V>>, K, V> {};

template <class P, class T>
struct PointerFieldKind {
  static const void* Get(const void* pointer) {
    const P& p = *static_cast<const P*>(pointer);
    return p ? &*p : nullptr;
  }
  static void* Make(void* pointer) {
    P& p = *static_cast<P*>(pointer);
    if constexpr (requires { p.emplace(); })
      return &p.emplace();
    else {
      p = P(new T());
      return p.get();
    }
  }
  static void Clear(void* pointer) { static_cast<P*>(pointer)->reset(); }
  static constexpr PointerType type{{FieldType::Kind::Pointer}, &FieldKind<T>::type, Get, Make, Clear};
};
template <class T>
struct FieldKind<std::optional<T>> : PointerFieldKind<std::optional<T>, T> {};
template <class T>
struct FieldKind<std::unique_ptr<T>> : PointerFieldKind<std::unique_ptr<T>, T> {};
template <class T>
struct FieldKind<std::shared_ptr<T>> : PointerFieldKind<std::shared_ptr<T>, T> {};

// Records from outside: {"x", "y"} and so on.
template <>
struct FieldKind<Vec2> {
  static const RecordType type;
};
template <>
struct FieldKind<Vec3> {
  static const RecordType type;
};
template <>
struct FieldKind<IVec3> {
  static const RecordType type;
};
template <>
struct FieldKind<Color> {
  static const RecordType type;
};

}  // namespace engine
