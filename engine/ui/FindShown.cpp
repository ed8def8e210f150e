/*
 * Looks up an object by a path of names, and tests whether a touch in the middle of an object
 * would reach it. FindShown finds the first name with Topmost among the roots of all scenes, then
 * Child goes down one step for each further name, until the path ends or a step finds nothing.
 */
#include "engine/ui/FindShown.h"

#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RecyclingList.h"

namespace engine {
namespace {

// The last one in painting order lies on top.
Object* Topmost(Object& below, std::string_view name) {
  if (!below.Active()) return nullptr;
  Object* found = below.name == name ? &below : nullptr;
  for (Object* child : below.Children()) {
    // Later children replace earlier ones, and a match further down replaces the object itself.
    if (Object* inner = Topmost(*child, name)) found = inner;
  }
  return found;
}

Object* Child(Object& parent, std::string_view name) {
  // A name that reads as a number is taken as an index and not looked up as a name.
  if (const std::optional<int> index = ParseNumber<int>(name)) {
    if (const RecyclingList* rows = parent.Get<RecyclingList>()) return rows->Row(*index);
    const ListView* list = parent.Get<ListView>();
    return list ? list->Cell(*index) : parent.Children().At(*index);
  }
  Object* child = parent.FindDeep(name);
  return child && child->Active() ? child : nullptr;
}

}  // namespace

Object* FindShown(std::string_view path) {
  const size_t slash = path.find('/');
  Object* found = nullptr;
  int highest = 0;
  for (const auto& scene : Run::Get<World>().Scenes()) {
    for (Object* root : scene->Roots()) {
      const Canvas* canvas = root->Get<Canvas>();
      const int order = canvas ? canvas->order : 0;
      // At an equal order the search goes on, so the later root wins.
      if (found && order < highest) continue;
      if (Object* top = Topmost(*root, path.substr(0, slash))) {
        found = top;
        highest = order;
      }
    }
  }
  for (size_t at = slash; found && at != path.npos;) {
    const size_t next = path.find('/', at + 1);
    // In "StashDialog/grid/0" the slashes are at 11 and 16, so 16 - 11 - 1 = 4 letters are taken:
    // "grid".
    found = Child(*found, path.substr(at + 1, next == path.npos ? next : next - at - 1));
    at = next;
  }
  return found;
}

bool IsInReach(const Object& object) {
  const Box* box = Box::Of(&object);
  if (!box || !object.Active()) return false;
  const Object* touched = Run::Get<Canvases>().Touched(box->OnScreen().Center());
  // A picture lies on something that takes the touch for it.
  return touched && (object.IsChildOf(touched) || touched->IsChildOf(object.Parent()));
}

}  // namespace engine
