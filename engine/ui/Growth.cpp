#include "engine/ui/Growth.h"

#include "engine/animation/Tween.h"
#include "engine/render/Painter.h"
#include "engine/ui/Group.h"

namespace engine {

void Growth::Begin(Object& thing, float from, Vec3 outOf, float seconds) {
  if (thing.Get<Growth>()) return;
  auto* growth = thing.Add<Growth>();
  const auto end = [&thing, growth] { thing.Remove(growth); };
  if (!growth->Look()) return end();
  growth->part = from;
  growth->about_ = Vec2(thing.ToLocal(thing.Parent()->ToWorld(outOf)));
  Tween::To<&Growth::part>(growth, 1, seconds, {.ease = Ease::OutCubic, .unscaled = true, .onComplete = end});
}

const Growth* Growth::Over(const Object& object) {
  for (const Object* around = &object; around; around = around->Parent())
    if (const auto* growth = around->Get<Growth>(); growth && !growth->isLooking_) return growth;
  return nullptr;
}

bool Growth::Look() {
  isLooking_ = true;
  const bool isSeen = picture_.Take(*object);
  isLooking_ = false;
  return isSeen;
}

void Growth::Paint(Painter& painter) const {
  const Painter::Scope scope(painter);
  painter.SetTransform(object->WorldMatrix());
  if (const Group* group = object->GetExact<Group>()) painter.Fade(group->alpha);
  picture_.Paint(painter, part, about_);
}

}  // namespace engine
