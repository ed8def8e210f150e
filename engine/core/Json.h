// JSON texts into records and back, through the records' FIELDS:
//   std::string error = FromJson(text, config, "npc.json");
// For documents that have no record, T is a JsonValue.
#pragma once
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

namespace engine {

// Reads text into value, whose type is described by type. See FromJson.
std::string ReadJson(std::string_view text, const FieldType& type, void* value, std::string_view file);
void WriteJson(const FieldType& type, const void* value, bool pretty, std::string& out);

// Fills out from the text and returns "". When the text is broken or doesn't fit, returns what is wrong, as
// in
//   npc.json:12: 'level' expects a whole number, not "many"
// and leaves out as it was. A key goes to the field of exactly that name, else to the one whose name differs
// only in letter case; unknown keys are passed over. Missing keys and nulls leave a field's default.
// Enumerations are numbers, and so are the keys of maps that have numbers or enumerations for keys.
template <class T>
[[nodiscard]] std::string FromJson(std::string_view text, T& out, std::string_view file = "json") {
  T value{};
  std::string error = ReadJson(text, FieldKind<T>::type, &value, file);
  if (error.empty()) out = std::move(value);
  return error;
}

// Compact, or with a line for each member and indented by two. Empty pointers and numbers that aren't finite
// are null.
template <class T>
std::string ToJson(const T& value, bool pretty = false) {
  std::string text;
  WriteJson(FieldKind<T>::type, &value, pretty, text);
  return text;
}

}  // namespace engine
