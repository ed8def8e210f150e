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
  const Vec2 corner = glm::mix(Vec2(from.x, from.y), Vec2(to.x, to.y), part);
  const Vec2 size = glm::mix(from.Size(), to.Size(), part);
  return {corner.x, corner.y, size.x, size.y};
}

// Where something on the upper edge of one frame would be on that of the other.
Rect Hang(Rect place, const Rect& frame, const Rect& other) {
  const float along = (place.Center().x - frame.x) / std::max(frame.width, 1.f);
  place.x += glm::mix(other.x - frame.x, other.Right() - frame.Right(), along);
  place.y += other.Top() - frame.Top();
  return place;
}

// Each window has its own kind.
bool IsFrame(const SkinPart& part) {
  return part.style != "awning" && part.style != "title" && part.style != "close";
}

const SkinPart* SameIn(const std::vector<SkinPart>& parts, const SkinPart& wanted) {
  for (const SkinPart& part : parts)
    if (part.style == wanted.style || (IsFrame(part) && IsFrame(wanted))) return &part;
  return nullptr;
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
  const auto toOwn = [&](Vec2 corner) { return Vec2(object->ToLocal(last.object->ToWorld({corner, 0}))); };
  for (const SkinPart& one : last.picture.Parts()) {
    const Vec2 low = toOwn({one.place.x, one.place.y}), high = toOwn({one.place.Right(), one.place.Top()});
    formerParts_.push_back({one.style, {low.x, low.y, high.x - low.x, high.y - low.y}});
  }
  formers_.push_back({std::move(last.picture), last.object->WorldMatrix()});
  last.object->DestroyNow();
  GoOn(0, seconds, Ease::Linear);
}

void Growth::GoOn(float from, float seconds, Ease ease) {
  Tween::KillAll(this);
  part = from;
  Tween::To<&Growth::part>(
      this, 1, seconds,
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
  if (!formers_.empty()) return PaintExchange(painter);
  painter.Transform(outOf_, Vec2(part));
  picture_.Paint(painter);
}

void Growth::PaintExchange(Painter& painter) const {
  const float there = 1 - std::min(part / kEmpty, 1.f);
  const float way = glm::smoothstep(kEmpty, kPlaced, part);
  const float here = std::max(part - kPlaced, 0.f) / (1 - kPlaced);
  const auto draw = [&](const SkinPart& one, const Rect& place, float alpha) {
    const Painter::Scope scope(painter);
    painter.Fade(alpha);
    Run::Get<Skin>().Draw(painter, one.style, place);
  };
  const std::vector<SkinPart>& parts = picture_.Parts();
  for (const SkinPart& one : formerParts_) {
    if (SameIn(parts, one)) continue;
    // What lies on several panels has no frame: the old one stays until they have come.
    const bool stays = IsFrame(one);
    draw(one, stays ? Mix(one.place, picture_.Frame(), way) : one.place, stays ? 1 - here : there);
  }
  for (const SkinPart& one : parts) {
    const SkinPart* former = SameIn(formerParts_, one);
    const Rect from = former                 ? former->place
                      : formerParts_.empty() ? one.place
                                             : Hang(one.place, parts[0].place, formerParts_[0].place);
    draw(one, Mix(from, one.place, way), former ? 1 : way);
  }
  for (const Former& former : formers_) {
    const Painter::Scope scope(painter);
    painter.SetTransform(former.place);
    painter.Fade(there);
    former.picture.PaintContents(painter);
  }
  painter.Fade(here);
  picture_.PaintContents(painter);
}

}  // namespace engine
