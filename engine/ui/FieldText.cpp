/*
 * Turns the words of a template into values. FindField tells which component holds a field of a
 * given name, and ParseField picks the way to read a text by the field's type, with ParseNumbers
 * for floats and vectors. ParseCorner stands by itself and knows its nine words alone.
 */
#include "engine/ui/FieldText.h"

#include <charconv>

#include "engine/core/Numbers.h"
#include "engine/core/Phrase.h"
#include "engine/ui/View.h"

namespace engine {

// from_chars stops at the first sign that is no part of a number: "600x60" gives 600, the x is
// taken off, then comes 60. With "10,20,30" for two numbers ",30" is left, so the result is false.
// Numbers read before a failure are already written, which is why ParseField reads into locals.
bool ParseNumbers(std::string_view text, std::span<float> numbers) {
  for (size_t i = 0; i < numbers.size(); ++i) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), numbers[i]);
    if (error != std::errc()) return false;
    text.remove_prefix(static_cast<size_t>(end - text.data()));
    if (i + 1 == numbers.size()) break;
    if (text.empty() || (text[0] != ',' && text[0] != 'x')) return false;
    text.remove_prefix(1);
  }
  return text.empty();
}

bool ParseCorner(std::string_view word, Vec2& corner) {
  static constexpr std::pair<std::string_view, Vec2> kCorners[] = {
      {"top-left", {0, 1}},    {"top", {0.5f, 1}},       {"top-right", {1, 1}},
      {"left", {0, 0.5f}},     {"center", {0.5f, 0.5f}}, {"right", {1, 0.5f}},
      {"bottom-left", {0, 0}}, {"bottom", {0.5f, 0}},    {"bottom-right", {1, 0}}};
  for (const auto& [name, value] : kCorners) {
    if (name == word) {
      corner = value;
      return true;
    }
  }
  return false;
}

std::pair<Component*, const Field*> FindField(const Object& object, std::string_view name) {
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    const ViewClass* view = ViewClass::Find(c->Type());
    const Record* record = view ? view->record() : nullptr;
    const Field* field = record ? record->Find(name) : nullptr;
    if (field && field->name == name) return {c, field};
  }
  return {};
}

bool ParseField(const FieldType& type, std::string_view text, void* field) {
  using Kind = FieldType::Kind;
  // Colours and vectors are known by the address of their type, so they are sorted out before the
  // switch, which looks at the kind alone.
  if (&type == &FieldKind<Color>::type) return Color::Parse(text, *static_cast<Color*>(field));
  if (type.As<PhraseType>()) {
    *static_cast<Phrase*>(field) = Phrase::Markup(std::string(text));
    return true;
  }
  if (&type == &FieldKind<Vec2>::type) {
    float n[2];
    // The comma operator assigns after both numbers have been read.
    return ParseNumbers(text, n) && (*static_cast<Vec2*>(field) = {n[0], n[1]}, true);
  }
  switch (type.kind) {
    case Kind::Bool:
      if (text != "true" && text != "false") return false;
      *static_cast<bool*>(field) = text == "true";
      return true;
    case Kind::Text:
      *static_cast<std::string*>(field) = text;
      return true;
    case Kind::Float: {
      float number;
      if (!ParseNumbers(text, {&number, 1})) return false;
      if (type.size == sizeof(double))
        *static_cast<double*>(field) = number;
      else
        *static_cast<float*>(field) = number;
      return true;
    }
    case Kind::Int: {
      const std::optional<int64_t> number = ParseNumber<int64_t>(text);
      if (!number) return false;
      std::memcpy(field, &*number, type.size);  // little-endian: the low bytes come first
      return true;
    }
    default:
      return false;
  }
}

}  // namespace engine
