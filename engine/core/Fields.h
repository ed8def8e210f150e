// One declaration of fields for each record, from which JSON, CSV rows, database tables, copies between
// records and the parts of views are served:
//
//   struct Item {
//     int id = 0;
//     std::string name;
//     std::vector<Cost> costs;
//     FIELDS(id, name, Named("costList", costs))   // Named: what the field is called outside
//   };
//   struct Tool : Item {
//     float wear = 0;
//     FIELDS_OF(Item, wear)                        // the fields of Item, then wear
//   };
//
// A field is a number, bool, std::string, enumeration or record, or a std::vector, array, map, unordered_map,
// optional, unique_ptr or shared_ptr of these; a vector of pairs is a map that keeps the document's order.
// Other classes join in by specialising FieldKind (see ForeignType). A record has a default constructor.
#pragma once
#include <span>

#include "engine/core/FieldTypes.h"

namespace engine {

struct Field {
  std::string_view name;
  size_t offset;  // from the start of the record
  const FieldType* type;

  void* In(void* record) const { return static_cast<char*>(record) + offset; }
  const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

// A field that is called differently outside.
template <class F>
struct NamedField {
  const char* name;
  const F& field;
};
template <class F>
NamedField<F> Named(const char* name, const F& field) {
  return {name, field};
}

// The fields of one record type, those of its base first.
class Record {
 public:
  std::span<const Field> Fields() const { return fields_; }
  // The field of exactly that name, else the first whose name differs only in letter case, else null.
  const Field* Find(std::string_view name) const;

  // The fields that list(sample, record) adds to the record.
  template <class T, class F>
  static Record Of(const T& sample, F list) {
    Record made;
    made.start_ = reinterpret_cast<const char*>(&sample);
    list(sample, made);
    return made;
  }
  // For FIELDS: names is the macro's text.
  template <class... F>
  void Add(const char* names, const F&... fields) {
    const Field added[] = {Describe(fields)...};
    Append(names, added);
  }
  void Add(const char*) {}

 private:
  template <class F>
  Field Describe(const F& field) const {
    const char* at = reinterpret_cast<const char*>(__builtin_addressof(field));
    return {{}, size_t(at - start_), &FieldKind<F>::type};
  }
  template <class F>
  Field Describe(const NamedField<F>& named) const {
    Field described = Describe(named.field);
    described.name = named.name;
    return described;
  }
  void Append(std::string_view names, std::span<const Field> fields);

  std::vector<Field> fields_;
  const char* start_ = nullptr;  // the sample whose fields are being listed
};

// The fields of T, listed once.
template <class T>
const Record& RecordOf() {
  static const Record record = Record::Of(T{}, [](const T& sample, Record& out) { sample.ListFields(out); });
  return record;
}

// Copies every field of from to the field of exactly the same name and type in to. Enumerations and integers
// of one size are the same type. Fields that own their record (unique_ptr) get a copy of it.
void CopyFields(const Record& fromType, const void* from, const Record& toType, void* to);
template <class From, class To>
void CopyFields(const From& from, To& to) {
  CopyFields(RecordOf<From>(), &from, RecordOf<To>(), &to);
}

}  // namespace engine

// A template, so that a file that only includes the record doesn't pay for its table.
#define FIELDS(...)                         \
  template <class Record_>                  \
  void ListFields(Record_& record_) const { \
    using ::engine::Named;                  \
    record_.Add(#__VA_ARGS__, __VA_ARGS__); \
  }
#define FIELDS_OF(Base, ...)                              \
  template <class Record_>                                \
  void ListFields(Record_& record_) const {               \
    using ::engine::Named;                                \
    Base::ListFields(record_);                            \
    record_.Add(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); \
  }
