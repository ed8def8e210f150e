/*
 * Writes a row as text for ToString by walking the fields of its record type, so new fields show
 * up without changes here.
 */
#include "game/config/records/RowInfo.h"

namespace game {
namespace {

// Rows have whole numbers, texts and vectors.
std::string ValueOf(const engine::Field& field, const void* row) {
  const void* value = field.In(row);
  if (field.type->kind == engine::FieldType::Kind::Int)
    return std::to_string(*static_cast<const int*>(value));
  if (field.type->kind == engine::FieldType::Kind::Text) return *static_cast<const std::string*>(value);
  // Whatever is neither Int nor Text is taken for a Vec3 unchecked, so a row with a float or a
  // list must not get here.
  const auto& vector = *static_cast<const engine::Vec3*>(value);
  return fmt::format("({:.2f}, {:.2f}, {:.2f})", vector.x, vector.y, vector.z);
}

}  // namespace

std::string RowToString(const engine::Record& type, const void* row) {
  std::string text = "{ ";
  for (const engine::Field& field : type.Fields())
    text +=
        fmt::format("{}{}:{},", char(std::toupper(field.name[0])), field.name.substr(1), ValueOf(field, row));
  return text + "}";
}

}  // namespace game
