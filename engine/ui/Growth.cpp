#include "engine/ui/Growth.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Skin.h"

namespace engine {
namespace {

Rect Mix(const Rect& from, const Rect& to, float part) {
  const auto mix = [part](float a, float b) { return std::lerp(a, b, part); };
  return {mix(from.x, to.x), mix(from.y, to.y), mix(from.width, to.width), mix(from.height, to.height)};
}

}  // namespace

void Growth::Begin(Object& thing, float from, Vec3 outOf, float seconds) {
  if (thing.Get<Growth>()) return;
  auto* growth = thing.Add<Growth>();
  if (!growth->Look()) return thing.Remove(growth);
  growth->outOf_ = Vec2(thing.ToLocal(thing.Parent()->ToWorld(outOf)));
  growth->GoOn(from, seconds, Ease::OutCubic);
}

void Growth::TakePlace(LastPicture& last, float seconds) {
  WindowParts& theirs = last.picture.parts;
  if (theirs[0].style.empty() || picture_.parts[0].style.empty()) return;
  const auto toOwn = [&](Vec2 point) { return object->ToLocal(last.object->ToWorld({point, 0})); };
  for (size_t i = 0; i < theirs.size(); ++i) {
    if (theirs[i].style.empty() || picture_.parts[i].style.empty()) continue;
    former_[i] = theirs[i].place.Moved(toOwn);
    theirs[i] = {};
  }
  GoOn(0, seconds, Ease::Linear);
}

void Growth::GoOn(float from, float seconds, Ease ease) {
  Tween::KillAll(this);
  part = from;
  Tween::To<&Growth::part>(this, 1, seconds,
                           {.ease = ease, .unscaled = true, .onComplete = [this] { object->Remove(this); }});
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
  if (!former_[0]) {
    painter.Transform(outOf_, Vec2(part));
    return picture_.Paint(painter);
  }
  const float way = glm::smoothstep(0.25f, 0.75f, part), contents = std::max(2 * part - 1, 0.f);
  for (size_t i = 0; i < former_.size(); ++i) {
    const auto& [style, place, _] = picture_.parts[i];
    if (style.empty()) continue;
    const Painter::Scope keep(painter);
    if (!former_[i]) painter.Fade(contents);
    Run::Get<Skin>().Draw(painter, style, former_[i] ? Mix(*former_[i], place, way) : place);
  }
  painter.Fade(contents);
  picture_.PaintContents(painter);
}

}  // namespace engine
