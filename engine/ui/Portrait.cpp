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

bool Portrait::Take(Object& thing) {
  const Group* group = thing.GetExact<Group>();
  if (!Run::Get<Window>().IsOpen() || !thing.Active() || (group && group->alpha <= 0)) return false;
  Run::Get<LayoutQueue>().Run();
  Vec2 low(1e6f), high(-1e6f);
  Reach(thing, low, high);
  low = glm::max(glm::floor(low), Vec2(0));
  high = glm::min(glm::ceil(high), Run::Get<Canvases>().Window());
  const Vec2 size = high - low;
  if (size.x <= 0 || size.y <= 0) return false;

  const Vec2 from(thing.ToLocal({low, 0})), to(thing.ToLocal({high, 0}));
  place_ = {from.x, from.y, to.x - from.x, to.y - from.y};
  frame_ = Box::Of(&thing)->Local();
  if (picture_.Size() != IVec2(size)) picture_ = gl::Framebuffer(IVec2(size), gl::Format::Rgba8);
  picture_.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(picture_, {low.x, low.y, size.x, size.y});
  Run::Get<Canvases>().PaintAlone(thing, painter);
  painter.End();
  return true;
}

void Portrait::Paint(Painter& painter, const Rect& frame, const PictureFill& fill) const {
  const Vec2 stretch = frame.Size() / glm::max(frame_.Size(), Vec2(1));
  const Vec2 beyond(place_.x - frame_.x, place_.y - frame_.y);
  const Vec2 corner = Vec2(frame.x, frame.y) + beyond * stretch;
  const Vec2 size = place_.Size() * stretch;
  painter.Picture(picture_.Color(), {corner.x, corner.y, size.x, size.y}, {.fill = fill});
}

}  // namespace engine
