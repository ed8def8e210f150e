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
  if (!thing.ActiveSelf() || !box) return;
  const Rect place = box->OnScreen();
  low = glm::min(low, Vec2(place.x, place.y) - kShadow);
  high = glm::max(high, Vec2(place.Right(), place.Top()) + kShadow);
  for (const Object* part : thing.Children()) Reach(*part, low, high);
}

}  // namespace

bool Portrait::Take(Object& thing, bool isOnePiece) {
  const Group* group = thing.GetExact<Group>();
  if (!Run::Get<Window>().IsOpen() || !thing.Active() || (group && group->alpha <= 0)) return false;
  Run::Get<LayoutQueue>().Run();
  Vec2 low(1e6f), high(-1e6f);
  Reach(thing, low, high);
  low = glm::max(glm::floor(low), Vec2(0));
  high = glm::min(glm::ceil(high), Run::Get<Canvases>().Window());
  const Vec2 size = high - low;
  if (size.x <= 0 || size.y <= 0) return false;

  place_ = {low.x, low.y, size.x, size.y};
  if (contents_.Size() != IVec2(size)) contents_ = gl::Framebuffer(IVec2(size), gl::Format::Rgba8);
  contents_.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(contents_, place_);
  const auto paint = [&] { Run::Get<Canvases>().PaintAlone(thing, painter); };
  isOnePiece ? paint() : void(parts = Run::Get<Skin>().TakeWindow(paint));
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

void Portrait::Paint(Painter& painter, const PictureFill& fill) const {
  constexpr float kSoft = 0.25f;  // of the whole length: a sharp edge would cut words in two
  const Painter::Scope keep(painter);
  Rect seen = place_;
  Vec4 soft(0);
  if (fill.way != PictureFill::Way::Whole) {
    const bool isUpright = fill.way == PictureFill::Way::Vertical, staysAtEnd = fill.origin == 1;
    float &start = isUpright ? seen.y : seen.x, &length = isUpright ? seen.height : seen.width;
    const float whole = length;
    soft[isUpright + (staysAtEnd ? 0 : 2)] = kSoft * whole;
    length *= (1 + kSoft) * fill.amount;
    if (staysAtEnd) start += whole - length;
  }
  painter.Clip(seen);
  painter.Soften(seen, soft);
  for (const WindowPart& part : parts)
    if (!part.style.empty())
      Run::Get<Skin>().Draw(painter, part.style, part.place, {.pointsAt = part.pointsAt});
  painter.Picture(contents_.Color(), place_);
}

void Portrait::PaintContents(Painter& painter, const Move& move) const {
  painter.Picture(contents_.Color(), place_.Moved(move));
}

}  // namespace engine
