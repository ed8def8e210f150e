/*
 * Turns anchors, pivot, position and size delta into an object's local position and a rectangle
 * around its pivot. The setters change those values and then call Place, which hands a changed
 * rectangle on to child boxes and to the layouts concerned. The window queries start from that
 * stored rectangle and go through the object's transform.
 */
#include "engine/ui/Box.h"

#include "engine/ui/Layout.h"

namespace engine {

Box* Box::Create(std::string_view name, Object* parent, Vec2 size) {
  Box* box = Object::Create(name, parent)->Add<Box>();
  box->SetSizeDelta(size);
  return box;
}

void Box::Hang(Vec2 corner, Vec2 position, Vec2 size) {
  anchorMin_ = anchorMax_ = pivot_ = corner;
  position_ = position;
  sizeDelta_ = size;
  Place();
}

void Box::Stretch(float left, float bottom, float right, float top) {
  anchorMin_ = Vec2(0);
  anchorMax_ = Vec2(1);
  // Margins of 10 and 30 in a parent 200 wide give a delta of -40, so a width of 160. With the
  // pivot in the middle, the position becomes 10 - 20 = -10.
  sizeDelta_ = {-left - right, -bottom - top};
  position_ = Vec2(left, bottom) + sizeDelta_ * pivot_;
  Place();
}

void Box::Place() {
  const Box* parent = Of(object->Parent());
  const Rect area = parent ? parent->Local() : Rect{};
  const Vec2 span = (anchorMax_ - anchorMin_) * area.Size();
  const Vec2 size = span + sizeDelta_;
  const Vec2 pivot = Vec2(area.x, area.y) + anchorMin_ * area.Size() + span * pivot_ + position_;
  object->SetLocalPosition({pivot, object->LocalPosition().z});
  const Rect local{-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
  // A box that has merely moved stops here: its children are placed relative to its pivot and come
  // along.
  if (local == local_) return;
  local_ = local;
  for (Object* child : object->Children()) {
    if (Box* box = Of(child)) box->Place();
  }
  if (Layout* own = object->GetExact<Layout>()) own->Refresh();
  TellLayout();
}

void Box::TellLayout() const {
  if (!object->Parent()) return;
  if (Layout* layout = object->Parent()->GetExact<Layout>()) layout->Refresh();
}

void Box::MoveTo(Vec2 windowPoint) {
  const Object* parent = object->Parent();
  const Box* frame = Of(parent);
  if (!frame) return;
  const Rect room = frame->Local();
  // The same point that Place counts the position from, so the two have to agree.
  const Vec2 anchor = Vec2(room.x, room.y) + glm::mix(anchorMin_, anchorMax_, pivot_) * room.Size();
  SetPosition(Vec2(parent->ToLocal(Vec3(windowPoint, 0))) - anchor);
}

Rect Box::OnScreen() const {
  const Rect r = Local();
  // Starts inside out, so that the first corner sets both ends.
  Vec2 low(1e30f), high(-1e30f);
  for (Vec2 corner : {Vec2(r.x, r.y), Vec2(r.Right(), r.y), Vec2(r.x, r.Top()), Vec2(r.Right(), r.Top())}) {
    const Vec2 p = object->ToWorld({corner, 0});
    low = glm::min(low, p);
    high = glm::max(high, p);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Box::Contains(Vec2 windowPoint) const { return Local().Contains(object->ToLocal({windowPoint, 0})); }

}  // namespace engine
