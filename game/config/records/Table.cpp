/*
 * Reads a JSON list into table rows one at a time. ReadTable makes a RowReader, which ReadJson
 * asks for a place for each element; that request is also the sign that the element before it is
 * complete and can be stored. Any error is thrown, which ends the construction of the Table.
 */
#include "game/config/records/Table.h"

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"

namespace game {

namespace {

// False when the value isn't what the field holds.
bool Read(const JsonValue& value, const FieldType& type, void* to) {
  using Kind = FieldType::Kind;
  switch (type.kind) {
    case Kind::Int: {
      const int64_t number = value.Int(INT64_MAX);
      // The cast must give the same number back: 3000000000 would turn into -1294967296 and is
      // refused. The size check keeps the int from being written to a field of another width.
      if (!value.IsNumber() || type.size != sizeof(int) || number != int(number)) return false;
      *static_cast<int*>(to) = int(number);
      return true;
    }
    case Kind::Float:
      if (type.size != sizeof(float)) return false;
      *static_cast<float*>(to) = float(value.Number());
      return value.IsNumber();
    case Kind::Text:
      *static_cast<std::string*>(to) = value.Text();
      return value.IsText();
    case Kind::Record:
      // Stops at the first bad field. Those before it are already written, but the caller throws
      // then.
      for (const Field& field : static_cast<const RecordType&>(type).record().Fields())
        if (!Read(value[field.name], *field.type, field.In(to))) return false;
      return true;
    default:
      return false;
  }
}

// Takes the rows as they are read. A document of them all would need far more memory than the table.
class RowReader {
 public:
  RowReader(std::string_view file, const Record& row, void* rows, void* (*add)(void*))
      : file_(file), row_(row), rows_(rows), add_(add) {}

  void Read(std::string_view json) {
    // The reader itself poses as the list: ReadJson gets `this` as the target, and both callbacks
    // cast it back.
    constexpr ListType type{{FieldType::Kind::List},
                            &FieldKind<JsonValue>::type,
                            false,
                            nullptr,
                            nullptr,
                            [](void* reader) -> void* { return static_cast<RowReader*>(reader)->Next(); },
                            [](void* reader) { static_cast<RowReader*>(reader)->isList_ = true; }};
    if (const std::string error = ReadJson(json, type, this, file_); !error.empty())
      throw std::runtime_error(error);
    if (!isList_) throw std::runtime_error(fmt::format("{} is no list of rows", file_));
    // No further element follows the last one to trigger its storing. Of three rows, Next stores
    // two and this call the third.
    Store();
  }

 private:
  JsonValue* Next() {
    // Must come before the other two steps: it needs the old value, and the old count for its
    // error message.
    Store();
    ++count_;
    return &(last_ = {});
  }
  void Store() {
    // Nothing has been read yet at the first element, nor after an empty list.
    if (count_ == 0) return;
    // Adding may move the earlier rows in memory, so this pointer is used only until the next
    // call.
    void* const record = add_(rows_);
    for (const Field& field : row_.Fields())
      if (!game::Read(last_[field.name], *field.type, field.In(record)))
        throw std::runtime_error(
            fmt::format("{}: the '{}' of row {} is missing or no such value", file_, field.name, count_));
  }

  const std::string file_;
  const Record& row_;
  void* const rows_;
  void* (*const add_)(void*);
  JsonValue last_;
  int count_ = 0;
  bool isList_ = false;
};

}  // namespace

void ReadTable(std::string_view json, std::string_view file, const Record& row, void* rows,
               void* (*add)(void*)) {
  RowReader(file, row, rows, add).Read(json);
}

}  // namespace game
