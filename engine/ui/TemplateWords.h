// What the words of a template's line do to its object, but for those about states. ViewBuilder.h lists them.
#pragma once
#include "engine/ui/ViewTemplate.h"

namespace engine {

class Object;

// Places the object, adds a component to it or sets a value of one. Throws TemplateError.
void Apply(Object& object, const TemplateValue& word, int line);
// The same, but for a word that means nothing here.
void ApplyIfKnown(Object& object, const TemplateValue& word, int line);

// --- For errors ---
std::string Quote(std::string_view word);
// "; did you mean 'title'?", or nothing when none of the known ones is near.
std::string Suggest(std::string_view word, const std::vector<std::string_view>& known);

}  // namespace engine
