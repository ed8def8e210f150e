/*
 * Paints one UI object by itself into a framebuffer, to be drawn again later. Take measures the
 * object with its parts in window pixels, paints it, and then moves the result into the object's
 * own space. While it paints, the Skin collects the window parts, which Paint draws first, with
 * the picture over them.
 */
#include "engine/ui/Portrait.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

// On the screen, with the parts that stand out.
void Reach(const Object& thing, Vec2& low, Vec2& high) {
  constexpr float kShadow = 40;
  const Box* box = Box::Of(&thing);
  // A part that is inactive or has no box ends the descent, so what is below it doesn't count
  // either.
  if (!thing.ActiveSelf() || !box) return;
  const Rect place = box->OnScreen();
  low = glm::min(low, Vec2(place.x, place.y) - kShadow);
  high = glm::max(high, Vec2(place.Right(), place.Top()) + kShadow);
  for (const Object* part : thing.Children()) Reach(*part, low, high);
}

}  // namespace

bool Portrait::Take(Object& thing) {
  const Group* group = thing.GetExact<Group>();
  if (!Run::Get<Window>().IsOpen() || !thing.Active() || (group && group->alpha <= 0)) return false;
  // Waiting layouts run first, since the boxes are measured right after.
  Run::Get<LayoutQueue>().Run();
  Vec2 low(1e6f), high(-1e6f);
  Reach(thing, low, high);
  // Only what is inside the window is kept: a box from x = 10 to 110 reaches from -30 to 150 with
  // its shadow, and the picture from 0 to 150.
  low = glm::max(glm::floor(low), Vec2(0));
  high = glm::min(glm::ceil(high), Run::Get<Canvases>().Window());
  const Vec2 size = high - low;
  // Up to here no member has changed, so a failed Take leaves the earlier portrait as it was.
  if (size.x <= 0 || size.y <= 0) return false;

  place_ = {low.x, low.y, size.x, size.y};
  if (contents_.Size() != IVec2(size)) contents_ = gl::Framebuffer(IVec2(size), gl::Format::Rgba8);
  contents_.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(contents_, place_);
  parts = Run::Get<Skin>().TakeWindow([&] { Run::Get<Canvases>().PaintAlone(thing, painter); });
  painter.End();
  MoveTo([&](Vec2 point) { return Vec2(thing.ToLocal({point, 0})); });
  return true;
}

void Portrait::MoveTo(const Move& move) {
  place_ = place_.Moved(move);
  for (WindowPart& part : parts) {
    part.place = part.place.Moved(move);
    if (part.pointsAt) part.pointsAt = move(*part.pointsAt);
  }
}

void Portrait::Paint(Painter& painter) const {
  for (const WindowPart& part : parts)
    if (!part.style.empty())
      Run::Get<Skin>().Draw(painter, part.style, part.place, {.pointsAt = part.pointsAt});
  painter.Picture(contents_.Color(), place_);
}

void Portrait::PaintContents(Painter& painter, const Move& move) const {
  painter.Picture(contents_.Color(), place_.Moved(move));
}

}  // namespace engine
