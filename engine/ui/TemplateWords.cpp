/*
 * Carries out one word of a template line on an object. The word is tried as a place or property
 * of the object, then as a component to add, then as a field of a component that is already there,
 * so an earlier reading hides a field of the same name. Only a failure of the last step differs
 * between the two entries: Apply throws it, ApplyIfKnown drops it. Wrong numbers for a known place
 * throw from both.
 */
#include "engine/ui/TemplateWords.h"

#include "engine/ui/FieldText.h"
#include "engine/ui/Layout.h"
#include "engine/ui/View.h"

namespace engine {
namespace {

// A word that takes numbers. Without a value, where it may be, they are 0.
struct Place {
  std::string_view key;
  // How many numbers apply reads from n; at most four, the room that ApplyPlace has for them.
  size_t count;
  void (*apply)(Box& box, const float* n);
  bool mayBeBare = false;
};
constexpr Place kPlaces[] = {
    {"size", 2,
     [](Box& box, const float* n) {
       box.SetSize({n[0], n[1]});
     }},
    {"stretch", 4, [](Box& box, const float* n) { box.Stretch(n[0], n[1], n[2], n[3]); }, true},
    {"anchors", 4,
     [](Box& box, const float* n) {
       box.SetAnchors({n[0], n[1]}, {n[2], n[3]});
     }},
    {"pivot", 2,
     [](Box& box, const float* n) {
       box.SetPivot({n[0], n[1]});
     }},
    {"scale", 1, [](Box& box, const float* n) { box.object->SetLocalScale(n[0]); }},
    {"turn", 1,
     [](Box& box, const float* n) {
       box.object->SetLocalRotation(glm::angleAxis(glm::radians(n[0]), Vec3(0, 0, 1)));
     }},
    {"padding", 4, [](Box& box, const float* n) {
       auto& layout = *box.object->GetExact<Layout>();
       layout.left = n[0];
       layout.bottom = n[1];
       layout.right = n[2];
       layout.top = n[3];
     }}};

void ReadNumbers(const TemplateValue& word, std::span<float> numbers, int line) {
  if (ParseNumbers(word.value, numbers)) return;
  throw TemplateError{line, fmt::format("{}={} takes {} numbers", word.key, word.value, numbers.size())};
}

// Each of these returns false when the word is none of its own.

bool ApplyPlace(Object& object, const TemplateValue& word, int line) {
  // The zeros are what a word without a value passes on. The object must have a box, as the
  // pointer is used unchecked.
  float n[4] = {0, 0, 0, 0};
  Box& box = *Box::Of(&object);
  if (Vec2 corner; ParseCorner(word.key, corner)) {
    if (!word.bare) ReadNumbers(word, {n, 2}, line);
    // Hands back the present size, so that a corner word changes where the box hangs and not how
    // large it is.
    box.Hang(corner, {n[0], n[1]}, box.Size());
    return true;
  }
  if (word.key == "hidden" && word.bare) {
    object.SetActive(false);
    return true;
  }
  if (word.key == "name" && !word.bare) {
    object.name = word.value;
    return true;
  }
  // Others than a layout may have a value of that name.
  if (word.key == "padding" && !object.GetExact<Layout>()) return false;
  const auto place = std::ranges::find(kPlaces, word.key, &Place::key);
  if (place == std::end(kPlaces)) return false;
  // A bare "stretch" keeps its four zeros, while a bare "size" still has to get past ReadNumbers.
  if (!word.bare || !place->mayBeBare) ReadNumbers(word, {n, place->count}, line);
  place->apply(box, n);
  return true;
}

bool AddComponent(Object& object, const TemplateValue& word) {
  // With a value the word can't be a component, so it goes on to SetField.
  if (!word.bare) return false;
  using Direction = Layout::Direction;
  static constexpr std::pair<std::string_view, Direction> kLayouts[] = {
      {"row", Direction::Row}, {"column", Direction::Column}, {"grid", Direction::Grid}};
  for (const auto& [name, direction] : kLayouts) {
    if (name == word.key) {
      // A second such word on the same object changes the direction of the one layout instead of
      // adding another.
      object.GetOrAdd<Layout>()->direction = direction;
      return true;
    }
  }
  const ViewClass* widget = ViewClass::Find(word.key);
  // Classes registered by VIEW are refused here, since only WIDGET sets isWidget.
  if (!widget || !widget->isWidget) return false;
  widget->add(object);
  return true;
}

// Why it can't be done; empty when it is.
std::string SetField(Object& object, const TemplateValue& word) {
  if (const auto [owner, field] = FindField(object, word.key); field) {
    // The owner may be seen through a base class; this cast gives the start of the whole object.
    void* place = field->In(dynamic_cast<void*>(owner));
    // A bare "wrap" is thus read like "wrap=true".
    if (ParseField(*field->type, word.bare ? "true" : word.value, place)) return "";
    return Quote(word.value) + " is no value for " + word.key;
  }
  // Reached only when no component has such a field: gathers the names that exist, for the
  // suggestion.
  std::vector<std::string_view> known;
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    const ViewClass* view = ViewClass::Find(c->Type());
    const Record* record = view ? view->record() : nullptr;
    if (!record) continue;
    for (const Field& field : record->Fields()) known.push_back(field.name);
  }
  return Quote(word.key) + " is neither a place nor a value of " + Quote(object.name) +
         Suggest(word.key, known);
}

}  // namespace

void Apply(Object& object, const TemplateValue& word, int line) {
  if (ApplyPlace(object, word, line) || AddComponent(object, word)) return;
  if (const std::string cause = SetField(object, word); !cause.empty()) throw TemplateError{line, cause};
}

void ApplyIfKnown(Object& object, const TemplateValue& word, int line) {
  if (!ApplyPlace(object, word, line) && !AddComponent(object, word)) SetField(object, word);
}

std::string Quote(std::string_view word) { return fmt::format("'{}'", word); }

std::string Suggest(std::string_view word, const std::vector<std::string_view>& known) {
  const std::string_view nearest = Nearest(word, known);
  return nearest.empty() ? "" : "; did you mean " + Quote(nearest) + "?";
}

}  // namespace engine
