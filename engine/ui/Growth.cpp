#include "engine/ui/Growth.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Skin.h"

namespace engine {

void Growth::Begin(Object& thing, float from, Vec3 outOf, float seconds) {
  if (thing.Get<Growth>()) return;
  auto* growth = thing.Add<Growth>();
  if (!growth->Look()) return thing.Remove(growth);
  const Vec2 about(thing.ToLocal(thing.Parent()->ToWorld(outOf)));
  growth->GrowOutOf(from, {about.x, about.y, 0, 0}, seconds);
}

void Growth::TakePlace(const LastPicture& last, float seconds) {
  const Rect& frame = last.picture.Frame();
  const auto toOwn = [&](Vec2 corner) { return Vec2(object->ToLocal(last.object->ToWorld({corner, 0}))); };
  const Vec2 low = toOwn({frame.x, frame.y}), high = toOwn({frame.Right(), frame.Top()});
  const auto* own = object->Get<Image>();
  isEmptyFirst_ = own && !own->skin.empty();
  GrowOutOf(0, {low.x, low.y, high.x - low.x, high.y - low.y}, seconds);
}

void Growth::GrowOutOf(float from, const Rect& frame, float seconds) {
  Tween::KillAll(this);
  part = from;
  from_ = frame;
  Tween::To<&Growth::part>(this, 1, seconds,
                           {.ease = isEmptyFirst_ ? Ease::Linear : Ease::OutCubic,
                            .unscaled = true,
                            .onComplete = [this] { object->Remove(this); }});
}

const Growth* Growth::Over(const Object& object) {
  for (const Object* around = &object; around; around = around->Parent())
    if (const auto* growth = around->Get<Growth>(); growth && !growth->isLooking_) return growth;
  return nullptr;
}

bool Growth::Look() {
  Image* frame = isEmptyFirst_ ? object->Get<Image>() : nullptr;
  isLooking_ = true;
  if (frame) frame->SetEnabled(false);
  const bool isSeen = picture_.Take(*object);
  if (frame) frame->SetEnabled(true);
  isLooking_ = false;
  return isSeen;
}

void Growth::Paint(Painter& painter) const {
  const Painter::Scope scope(painter);
  painter.SetTransform(object->WorldMatrix());
  if (const Group* group = object->GetExact<Group>()) painter.Fade(group->alpha);
  const Rect& own = picture_.Frame();
  const float way = isEmptyFirst_ ? std::min(part / kEmpty, 1.f) : part;
  const Vec2 corner = glm::mix(Vec2(from_.x, from_.y), Vec2(own.x, own.y), way);
  const Vec2 size = glm::mix(from_.Size(), own.Size(), way);
  const Rect frame{corner.x, corner.y, size.x, size.y};
  if (!isEmptyFirst_) return picture_.Paint(painter, frame);
  if (const Image* image = object->Get<Image>(); image && !image->skin.empty())
    Run::Get<Skin>().Draw(painter, image->skin, frame);
  painter.Fade(std::max(part - kEmpty, 0.f) / (1 - kEmpty));
  picture_.Paint(painter, own);
}

}  // namespace engine
