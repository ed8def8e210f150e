#include "engine/ui/Growth.h"

#include "engine/animation/Tween.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"

namespace engine {

void Growth::Begin(Object& thing, float from, Vec3 outOf, float seconds) {
  if (thing.Get<Growth>()) return;
  auto* growth = thing.Add<Growth>();
  if (!growth->Look()) return thing.Remove(growth);
  const Vec2 about(thing.ToLocal(thing.Parent()->ToWorld(outOf)));
  growth->GrowOutOf(from, {about.x, about.y, 0, 0}, seconds);
}

void Growth::Replace(LastPicture& last, float seconds) {
  const Rect& frame = last.picture.Frame();
  const auto toOwn = [&](Vec2 corner) { return Vec2(object->ToLocal(last.object->ToWorld({corner, 0}))); };
  const Vec2 low = toOwn({frame.x, frame.y}), high = toOwn({frame.Right(), frame.Top()});
  lastAlpha_ = last.object->Get<Group>()->alpha;
  isBack_ = object->Get<Canvas>()->rank < last.object->Get<Canvas>()->rank;
  last_ = std::move(last.picture);
  GrowOutOf(0, {low.x, low.y, high.x - low.x, high.y - low.y}, seconds);
  last.object->DestroyNow();
}

void Growth::GrowOutOf(float from, const Rect& frame, float seconds) {
  Tween::KillAll(this);
  part = from;
  from_ = frame;
  Tween::To<&Growth::part>(
      this, 1, seconds,
      {.ease = Ease::OutCubic, .unscaled = true, .onComplete = [this] { object->Remove(this); }});
}

void Growth::Pause(float pause, float seconds) {
  isPausing_ = true;
  Tween::KillAll(this);
  Tween::Chain(this, {Tween::Pause(pause)}, {.unscaled = true, .onComplete = [this, seconds] {
                                               isPausing_ = false;
                                               GrowOutOf(part, from_, seconds);
                                             }});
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
  constexpr float kStandsOut = 200;  // what reaches beyond a frame, such as its title
  constexpr float kSeam = 3;         // lies under the new contents, or a line would show between them
  if (isPausing_) return;
  const Painter::Scope scope(painter);
  painter.SetTransform(object->WorldMatrix());
  if (const Group* group = object->GetExact<Group>()) painter.Fade(group->alpha);
  const Rect& own = picture_.Frame();
  const Vec2 corner = glm::mix(Vec2(from_.x, from_.y), Vec2(own.x, own.y), part);
  const Vec2 size = glm::mix(from_.Size(), own.Size(), part);
  const Rect frame{corner.x, corner.y, size.x, size.y};
  if (!last_) return picture_.Paint(painter, frame);

  const Rect all{frame.x - kStandsOut, frame.y - kStandsOut, frame.width + 2 * kStandsOut,
                 frame.height + 2 * kStandsOut};
  Rect old = all, fresh = all;
  old.width = all.width * (1 - part) + kSeam;
  fresh.width = all.width * part;
  (isBack_ ? old : fresh).x = all.Right() - (isBack_ ? old : fresh).width;
  const auto paint = [&](const Portrait& picture, const Rect& seen, float alpha) {
    const Painter::Scope half(painter);
    painter.Clip(seen);
    painter.Fade(alpha);
    picture.Paint(painter, frame);
  };
  paint(*last_, old, lastAlpha_);
  paint(picture_, fresh, 1);
}

}  // namespace engine
