/*
 * Keeps the table of classes that templates can name, and points the parts of a copied view at the
 * copies of their targets. The VIEW and WIDGET macros fill the table through Register, and Find
 * reads it by name or component type. OnCopied uses it to get from a view's type to the record of
 * its fields.
 */
#include "engine/ui/View.h"

#include <cstdio>
#include <cstdlib>

namespace engine {
namespace {

// Filled before main, constant from then on.
struct Known {
  std::vector<ViewClass> all;
  // Indices rather than pointers, because `all` moves its elements as it grows.
  std::unordered_map<std::string_view, size_t> byName;  // by either name
  std::unordered_map<const ComponentType*, size_t> byType;
};
// Built at the first call, so registrations work in whatever order the static variables of
// different files are set up.
Known& Classes() {
  static Known known;
  return known;
}

void Follow(const PartType& type, void* part, const Copies& copies) {
  if (Entity* original = type.get(part)) type.set(part, copies.Of(original));
}

}  // namespace

bool ViewClass::Register(ViewClass view) {
  Known& known = Classes();
  // An empty otherName is never stored, so it clashes with nothing.
  for (const std::string_view name : {view.name, view.otherName}) {
    if (!known.byName.contains(name)) continue;
    // Two views of one name are a mistake that ends the program: opening the name would show either of them.
    // There is no log yet.
    std::fprintf(stderr, "two views are called '%.*s'\n", static_cast<int>(name.size()), name.data());
    std::abort();
  }
  const size_t index = known.all.size();
  known.all.push_back(view);
  known.byName[view.name] = known.byType[view.type] = index;
  if (!view.otherName.empty()) known.byName[view.otherName] = index;
  return true;
}

const std::vector<ViewClass>& ViewClass::All() { return Classes().all; }

const ViewClass* ViewClass::Find(std::string_view name) {
  auto found = Classes().byName.find(name);
  return found == Classes().byName.end() ? nullptr : &Classes().all[found->second];
}

const ViewClass* ViewClass::Find(const ComponentType& type) {
  auto found = Classes().byType.find(&type);
  return found == Classes().byType.end() ? nullptr : &Classes().all[found->second];
}

void View::OnCopied(const Copies& copies) {
  const ViewClass* view = ViewClass::Find(Type());
  const Record* record = view ? view->record() : nullptr;
  if (!record) return;
  void* self = dynamic_cast<void*>(this);
  for (const Field& field : record->Fields()) {
    if (const PartType* part = field.type->As<PartType>()) {
      Follow(*part, field.In(self), copies);
    } else if (field.type->kind == FieldType::Kind::List) {
      const auto& list = static_cast<const ListType&>(*field.type);
      const PartType* element = list.element->As<PartType>();
      // Lists of anything but parts have a null element, and the loop doesn't start.
      for (size_t i = 0; element && i < list.count(field.In(self)); ++i) {
        Follow(*element, list.at(field.In(self), i), copies);
      }
    }
  }
}

}  // namespace engine
