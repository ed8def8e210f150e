/*
 * Paints a picture of an object while it grows out of a point or takes over from another window.
 * Begin takes the first picture and LateUpdate renews it. While part is 0 nothing is painted,
 * unless TakePlace has put in a former picture, which is then seen. SetOff starts the tween, at
 * whose end the component removes itself; a negative seconds_ marks that it has set off.
 */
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

// Contents hang from there: above the frame's edge, in the middle of the title, if there is one.
Vec2 TopOf(const Portrait& window) {
  const auto& [frame, awning, title, cross] = window.parts;
  return {(title.style.empty() ? frame : title).place.Center().x, frame.place.Top()};
}

}  // namespace

void Growth::Begin(Object& thing, float from, Vec3 outOf, float seconds) {
  if (thing.Get<Growth>()) return;
  auto* growth = thing.Add<Growth>();
  if (!growth->Look()) return thing.Remove(growth);
  // Paint works in the thing's own coordinates, so the place goes from the parent's through the
  // world's into them.
  growth->outOf_ = Vec2(thing.ToLocal(thing.Parent()->ToWorld(outOf)));
  growth->from_ = from, growth->seconds_ = seconds;
  growth->part = 0;
}

void Growth::LateUpdate() {
  Look();
  ++pictures_;
}

bool Growth::IsWhole() const {
  constexpr int kWhole = 2;  // lists get their rows after the first
  return pictures_ >= kWhole;
}

void Growth::SetOff() {
  if (HasSetOff()) return;
  part = from_;
  // With a former picture the tween is linear, because Paint smooths the way itself; another
  // easing would come on top.
  Tween::To<&Growth::part>(this, 1, std::exchange(seconds_, -1),
                           {.ease = former_.HasFrame() ? Ease::Linear : Ease::OutQuad,
                            .unscaled = true,
                            .onComplete = [this] { object->Remove(this); }});
}

bool Growth::TakePlace(LastPicture& last, float seconds) {
  if (!picture_.HasFrame() || !last.picture.HasFrame()) return false;
  former_ = std::move(last.picture);
  former_.MoveTo([&](Vec2 point) { return Vec2(object->ToLocal(last.object->ToWorld({point, 0}))); });
  Tween::KillAll(this);
  part = from_ = 0, seconds_ = seconds;
  return true;
}

const Growth* Growth::Over(const Object& object) {
  for (const Object* around = &object; around; around = around->Parent())
    if (const auto* growth = around->Get<Growth>(); growth && !growth->isLooking_) return growth;
  return nullptr;
}

bool Growth::Look() {
  // Over passes by a growth that is looking, so whoever asks while the picture is taken isn't told
  // that a picture is seen instead.
  isLooking_ = true;
  const bool isSeen = picture_.Take(*object);
  isLooking_ = false;
  return isSeen;
}

void Growth::Paint(Painter& painter) const {
  if (part == 0 && !former_.HasFrame()) return;
  const Painter::Scope scope(painter);
  painter.SetTransform(object->WorldMatrix());
  if (const Group* group = object->GetExact<Group>()) painter.Fade(group->alpha);
  if (!former_.HasFrame()) {
    painter.Transform(outOf_, Vec2(part));
    return picture_.Paint(painter);
  }
  constexpr float kMeet = 0.45f;  // there the new contents take the place of the old ones
  constexpr float kPale = 0.5f;   // no more than that: the frame would seem empty
  const bool isOld = part < kMeet;
  const Portrait& seen = isOld ? former_ : picture_;
  // It rises from 0 to 1 for the old contents and falls back to 0 for the new ones, so alpha is 1
  // at both ends and 0.5 where they meet. At part 0.225 it is 1 - 0.5 * 0.25 = 0.875.
  const float left = isOld ? part / kMeet : (1 - part) / (1 - kMeet);
  const float alpha = 1 - kPale * left * left, way = glm::smoothstep(0.f, 1.f, part);
  const Rect whole = seen.parts[0].place, frame = Mix(former_.parts[0].place, picture_.parts[0].place, way);
  // The smaller ratio keeps the contents from outgrowing the frame: 400 by 300 in a frame of 600
  // by 360 gives 1.2, not 1.5.
  const float size = std::min(frame.width / whole.width, frame.height / whole.height);
  const Vec2 top = glm::mix(TopOf(former_), TopOf(picture_), way), ownTop = TopOf(seen);
  const auto toFrame = [&](Vec2 point) { return top + size * (point - ownTop); };
  for (size_t i = 0; i < seen.parts.size(); ++i) {
    const WindowPart &from = former_.parts[i], &to = picture_.parts[i], &own = seen.parts[i];
    // A part that both windows have glides from one place to the other without fading; one that a
    // single window has moves and fades with the contents.
    const bool stays = !from.style.empty() && !to.style.empty();
    if (own.style.empty()) continue;
    const Painter::Scope keep(painter);
    if (!stays) painter.Fade(alpha);
    Run::Get<Skin>().Draw(painter, own.style,
                          stays ? Mix(from.place, to.place, way) : own.place.Moved(toFrame));
  }
  painter.Fade(alpha);
  seen.PaintContents(painter, toFrame);
}

}  // namespace engine
