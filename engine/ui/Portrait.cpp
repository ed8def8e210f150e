#include "engine/ui/Portrait.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Growth.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"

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
  if (contents_.Size() != IVec2(size)) contents_ = gl::Framebuffer(IVec2(size), gl::Format::Rgba8);
  contents_.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(contents_, {low.x, low.y, size.x, size.y});
  Run::Get<Skin>().PaintWithout(TakeParts(thing), [&] { Run::Get<Canvases>().PaintAlone(thing, painter); });
  painter.End();
  return true;
}

std::vector<SkinPart> Portrait::TakeParts(Object& thing) {
  std::vector<SkinPart> taken;
  parts_.clear();
  const auto add = [&](const Object& part, std::initializer_list<std::string_view> styles) {
    const auto* image = part.Get<Image>();
    const auto* text = part.Get<Text>();
    const auto* button = part.Get<Button>();
    const auto* group = part.GetExact<Group>();
    const std::string& style = image ? image->skin : text ? text->skin : button ? button->skin : "";
    if (!part.ActiveSelf() || (group && group->alpha < 1) || !std::ranges::count(styles, style)) return;
    const Rect place = Box::Of(&part)->Local();
    const auto toOwn = [&](Vec2 point) { return Vec2(thing.ToLocal(part.ToWorld({point, 0}))); };
    const Vec2 low = toOwn({place.x, place.y}), high = toOwn({place.Right(), place.Top()});
    taken.push_back({style, place});
    parts_.push_back({style, {low.x, low.y, high.x - low.x, high.y - low.y}});
    if (image && image->pointsAt) parts_.back().pointsAt = toOwn(*image->pointsAt);
  };
  if (Growth::Over(thing)) return taken;  // they are on their way as it is
  add(thing, {"panel", "card", "bubble"});
  if (!parts_.empty())
    for (const Object* part : thing.Children()) add(*part, {"awning", "title", "close"});
  return taken;
}

void Portrait::Paint(Painter& painter, const PictureFill& fill) const {
  const Painter::Scope keep(painter);
  Rect seen = place_;
  if (fill.way == PictureFill::Way::Horizontal) {
    seen.width *= fill.amount;
    if (fill.origin == 1) seen.x = place_.Right() - seen.width;
  } else if (fill.way == PictureFill::Way::Vertical) {
    seen.height *= fill.amount;
    if (fill.origin == 1) seen.y = place_.Top() - seen.height;
  }
  painter.Clip(seen);
  for (const SkinPart& part : parts_) Run::Get<Skin>().Draw(painter, part.style, part.place, {.pointsAt = part.pointsAt});
  PaintContents(painter);
}

void Portrait::PaintContents(Painter& painter) const { painter.Picture(contents_.Color(), place_); }

}  // namespace engine
