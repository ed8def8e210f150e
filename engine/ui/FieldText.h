// Values of records as people write them in templates.
#pragma once
#include <span>
#include <string_view>

#include "engine/core/Fields.h"

namespace engine {

class Component;
class Object;

// Numbers with commas or x between them: "10,-20" or "600x60". False when there are more or fewer.
bool ParseNumbers(std::string_view text, std::span<float> numbers);

// The corner or edge that a word such as "top-left" means.
bool ParseCorner(std::string_view word, Vec2& corner);

// The first of the object's components that has a field of that name, and the field; else both are null.
std::pair<Component*, const Field*> FindField(const Object& object, std::string_view name);

// A number, "true" or "false", a text, "#RRGGBB" for a colour, "1,2" for a vector. False, and the field
// unchanged, when the text doesn't fit the type.
bool ParseField(const FieldType& type, std::string_view text, void* field);

}  // namespace engine
