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
      for (const Field& field : static_cast<const RecordType&>(type).record().Fields())
        if (!Read(value[field.name], *field.type, field.In(to))) return false;
      return true;
    default:
      return false;
  }
}

}  // namespace

void ReadTable(std::string_view json, std::string_view file, const Record& row, void* rows,
               void* (*add)(void*)) {
  JsonValue document;
  if (const std::string error = FromJson(json, document, file); !error.empty())
    throw std::runtime_error(error);
  if (!document.IsList()) throw std::runtime_error(fmt::format("{} is no list of rows", file));
  for (size_t i = 0; i < document.Items().size(); ++i) {
    void* const record = add(rows);
    for (const Field& field : row.Fields())
      if (!Read(document[i][field.name], *field.type, field.In(record)))
        throw std::runtime_error(
            fmt::format("{}: the '{}' of row {} is missing or no such value", file, field.name, i + 1));
  }
}

}  // namespace game
