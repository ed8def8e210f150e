#include "engine/ui/LastPicture.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/render/Painter.h"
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

Object* LastPicture::Take(Object& thing) {
  const Group* group = thing.GetExact<Group>();
  if (!Run::Get<Window>().IsOpen() || !thing.Active() || (group && group->alpha <= 0)) return nullptr;
  Run::Get<LayoutQueue>().Run();
  Vec2 low(1e6f), high(-1e6f);
  Reach(thing, low, high);
  low = glm::max(glm::floor(low), Vec2(0));
  high = glm::min(glm::ceil(high), Run::Get<Canvases>().Window());
  const Vec2 size = high - low;
  if (size.x <= 0 || size.y <= 0) return nullptr;

  Object* object = Box::Create("LastPicture", thing.Parent())->object;
  object->SetSiblingIndex(thing.SiblingIndex());
  object->SetLocalPosition(thing.LocalPosition());
  object->SetLocalScale(thing.LocalScale());
  object->Add<Group>()->takesTouches = false;
  if (const Canvas* canvas = thing.Get<Canvas>()) {
    auto* own = object->Add<Canvas>();
    own->order = canvas->order;
    own->rank = canvas->rank;
    own->isOfScene = canvas->isOfScene;
  }
  auto* last = object->Add<LastPicture>();
  const Vec2 from(thing.ToLocal({low, 0})), to(thing.ToLocal({high, 0}));
  last->place_ = {from.x, from.y, to.x - from.x, to.y - from.y};
  last->picture_ = gl::Framebuffer(IVec2(size), gl::Format::Rgba8);
  last->picture_.Clear();
  Painter& painter = Run::Get<Painter>();
  painter.Begin(last->picture_, {low.x, low.y, size.x, size.y});
  Run::Get<Canvases>().PaintAlone(thing, painter);
  painter.End();
  return object;
}

void LastPicture::Paint(Painter& painter) { painter.Picture(picture_.Color(), place_); }

}  // namespace engine
