/*
 * Keeps the list of enabled canvases, fits them to the window, paints their trees and finds the
 * object under a point. Painting goes through the sorted canvases from the lowest up, the search
 * for touches from the highest down. Either walk stops at an enabled canvas nested in a tree,
 * because that one has its own turn in the list. Queued layouts run before anything is painted, so
 * that the boxes have their final places.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Group.h"
#include "engine/ui/Growth.h"
#include "engine/ui/Layout.h"

namespace engine {

Canvas* Canvas::Create(std::string_view name, int order, Object* parent, Vec2 reference) {
  Object* object = Object::Create(name, parent);
  object->Add<Box>();
  Canvas* canvas = object->Add<Canvas>();
  canvas->order = order;
  canvas->reference_ = reference;
  canvas->FitWindow(Run::Get<Canvases>().Window());
  return canvas;
}

bool Canvas::BeginsAt(const Object& object) {
  const auto* canvas = object.GetExact<Canvas>();
  return canvas && canvas->Enabled();
}

void Canvas::OnEnable() {
  Run::Get<Canvases>().canvases_.push_back(this);
  // While it was disabled it wasn't in the list, and SetWindow passed it over.
  if (reference_.x > 0) FitWindow(Run::Get<Canvases>().Window());
}

void Canvas::OnDisable() { std::erase(Run::Get<Canvases>().canvases_, this); }

void Canvas::FitWindow(Vec2 window) {
  // The smaller ratio keeps the whole reference area visible. A reference of 1920 by 1080 in a
  // window of 960 by 1080 gives 0.5, and the box becomes 1920 by 2160.
  const float scale = std::min(window.x / reference_.x, window.y / reference_.y);
  object->SetLocalScale(scale);
  Box::Of(object)->SetSize(window / scale);
  // Has to follow SetSize, which places the box by its anchors and so overwrites the position.
  object->SetLocalPosition({window / 2.f, 0});
}

void Canvases::SetWindow(Vec2 size) {
  // A window without an area would make the scale 0, and FitWindow divides by it.
  if (size == window_ || size.x <= 0 || size.y <= 0) return;
  window_ = size;
  for (Canvas* canvas : canvases_) {
    if (canvas->reference_.x > 0) canvas->FitWindow(size);
  }
}

std::vector<Canvas*> Canvases::InOrder(bool forTouches) const {
  std::vector<Canvas*> sorted = canvases_;
  const auto place = [forTouches](const Canvas* canvas) {
    return std::pair(forTouches ? canvas->touchOrder.value_or(canvas->order) : canvas->order, canvas->rank);
  };
  // Canvases with equal order and rank stay as they were enabled, so the later one lies on top.
  std::stable_sort(sorted.begin(), sorted.end(), [&](Canvas* a, Canvas* b) { return place(a) < place(b); });
  return sorted;
}

void Canvases::Paint(Painter& painter) {
  Run::Get<LayoutQueue>().Run();
  for (Canvas* canvas : InOrder(false)) PaintTree(*canvas->object, painter, true);
}

void Canvases::PaintPart(Painter& painter, bool isOfScene) {
  Run::Get<LayoutQueue>().Run();
  for (Canvas* canvas : InOrder(false))
    if (canvas->isOfScene == isOfScene) PaintTree(*canvas->object, painter, true);
}

void Canvases::PaintAlone(Object& root, Painter& painter) const {
  Run::Get<LayoutQueue>().Run();
  PaintTree(root, painter, true);
  // PaintTree left out the canvases nested below the root, so they follow here in their own order.
  for (Canvas* canvas : InOrder(false))
    if (canvas->object != &root && canvas->object->IsChildOf(&root))
      PaintTree(*canvas->object, painter, true);
}

void Canvases::PaintTree(Object& object, Painter& painter, bool isRoot) {
  if (!object.ActiveSelf() || (!isRoot && Canvas::BeginsAt(object))) return;
  if (const Growth* growth = isRoot ? Growth::Over(object) : nullptr) {
    // A growth replaces the usual painting of the tree. Of the roots that it is found for, just
    // the one it sits on paints it.
    if (growth->object == &object) growth->Paint(painter);
    return;
  }
  // Opened at the first enabled visual and kept until the children are painted, so that a group's
  // fade reaches them too.
  std::optional<Painter::Scope> scope;
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (!c->Enabled()) continue;
    if (!(c->Type().hooks & ComponentType::kVisual)) continue;
    if (!scope) {
      scope.emplace(painter);
      painter.SetTransform(object.WorldMatrix());
      // A group fades all components of its object, wherever it stands among them.
      if (const Group* group = object.GetExact<Group>(); group && group->Enabled())
        painter.Fade(group->alpha);
    }
    static_cast<Visual*>(c)->Paint(painter);
  }
  for (Object* child : object.Children()) PaintTree(*child, painter, false);
}

Object* Canvases::Touched(Vec2 windowPoint) const {
  const std::vector<Canvas*> sorted = InOrder(true);
  for (auto canvas = sorted.rbegin(); canvas != sorted.rend(); ++canvas) {
    if (!(*canvas)->takesInput) continue;
    // The topmost canvas with a hit ends the search. A blocked one answers with its own object,
    // which keeps the touch from its parts and from the canvases below.
    if (Object* found = Touched((*canvas)->object, windowPoint))
      return (*canvas)->blocked ? (*canvas)->object : found;
  }
  return nullptr;
}

Object* Canvases::Touched(Object* root, Vec2 windowPoint) {
  struct Search {
    Vec2 point;
    Object* Below(Object& object, bool isRoot) const {
      if (!object.ActiveSelf() || (!isRoot && Canvas::BeginsAt(object))) return nullptr;
      bool caught = false;
      for (Component* c = object.FirstComponent(); c; c = c->Next()) {
        if (!(c->Type().hooks & ComponentType::kVisual) || !c->Enabled()) continue;
        const Visual::Hit hit = static_cast<Visual*>(c)->Test(object.ToLocal({point, 0}));
        // Missed rules out the object with all its children, even if another component caught the
        // point. Through still lets the children be asked.
        if (hit == Visual::Hit::Missed) return nullptr;
        caught |= hit == Visual::Hit::Caught;
      }
      // What is painted last lies on top.
      for (Object* child = object.Children().Last(); child; child = child->PreviousSibling()) {
        // Children come before the object itself, which is the answer only when none of them is
        // met.
        if (Object* found = Below(*child, false)) return found;
      }
      return caught ? &object : nullptr;
    }
  };
  return Search{windowPoint}.Below(*root, true);
}

}  // namespace engine
