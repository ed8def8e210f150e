#include "engine/ui/ScrollView.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/ui/View.h"

namespace engine {
namespace {
constexpr float kSlowing = 4.5f;  // a thrown list loses this share of its speed in a second, exponentially
constexpr float kPullBack = 14;   // how fast it returns from beyond its end
constexpr float kWheelStep = 120;
constexpr float kWheelPull = 32;  // how fast it does its way: most of it in 4 / kWheelPull seconds
}  // namespace

WIDGET(ScrollView)

Box& ScrollView::Content() {
  if (!content_) {
    content_ = Box::Create("content", object, {0, 0});
    content_->byHand = Vec2(0);
    content_->SetPivot({0, 1});
    content_->SetAnchors({0, 1}, {horizontal ? 0.f : 1.f, 1});
  }
  return *content_;
}

Vec2 ScrollView::Range() { return glm::max(Vec2(0), Content().Size() - GetBox().Size()); }

Vec2 ScrollView::Progress() {
  const Vec2 range = Range();
  return {range.x > 0 ? offset_.x / range.x : 0, range.y > 0 ? offset_.y / range.y : 0};
}

void ScrollView::SetOffset(Vec2 offset) {
  speed_ = wheelWay_ = Vec2(0);
  Place(glm::clamp(offset, Vec2(0), Range()));
}

bool ScrollView::Stop() {
  constexpr float kFast = 300;  // units a second
  wheelWay_ = Vec2(0);
  return glm::length(std::exchange(speed_, Vec2(0))) > kFast;
}

void ScrollView::Place(Vec2 offset) {
  if (offset == offset_) return;
  offset_ = offset;
  Content().SetPosition({-offset.x, offset.y});
  Scrolled();
}

void ScrollView::Pull(Vec2 offset) {
  const Vec2 before = Content().Position();
  Place(offset);
  *Content().byHand += Content().Position() - before;
}

void ScrollView::Update() {
  const float seconds = Run::Get<Clock>().UnscaledFrameTime();
  if (held_) return hand_.Move(std::exchange(dragged_, Vec2(0)), seconds);
  if (wheelWay_ != Vec2(0)) return Turn(seconds);
  const Vec2 inside = glm::clamp(offset_, Vec2(0), Range());
  if (offset_ == inside && speed_ == Vec2(0)) return;
  speed_ *= std::exp(-kSlowing * seconds);
  if (glm::length(speed_) < 5) speed_ = Vec2(0);
  Vec2 next = offset_ + speed_ * seconds;
  next += (inside - offset_) * std::min(1.f, kPullBack * seconds);
  if (speed_ == Vec2(0) && glm::distance(next, inside) < 0.5f) next = inside;
  Pull(next);
}

// Begins and ends softly, and goes on at the speed that it has when the next notch comes: else the list would
// jerk with each of them.
void ScrollView::Turn(float seconds) {
  const Vec2 before = wheelWay_, pull = (kWheelPull * before - speed_) * seconds;
  const float kept = std::exp(-kWheelPull * seconds);
  wheelWay_ = glm::clamp((before + pull) * kept, glm::min(before, Vec2(0)), glm::max(before, Vec2(0)));
  speed_ = (speed_ + kWheelPull * pull) * kept;
  if (glm::length(wheelWay_) < 0.5f) wheelWay_ = speed_ = Vec2(0);
  Pull(offset_ + before - wheelWay_);
}

void ScrollView::OnBeginDrag(const PointerEvent&) {
  held_ = true;
  heldFrom_ = offset_;
  speed_ = wheelWay_ = dragged_ = Vec2(0);
  hand_ = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!draggable) return;
  const Vec2 scale =
      Vec2(glm::length(Vec3(object->WorldMatrix()[0])), glm::length(Vec3(object->WorldMatrix()[1])));
  Vec2 move = Vec2(-event.delta.x, event.delta.y) / scale * Vec2(horizontal, vertical);
  const Vec2 range = Range();
  for (int axis = 0; axis < 2; ++axis) {
    if (offset_[axis] < 0 || offset_[axis] > range[axis])
      move[axis] *= 0.4f;  // beyond its end it follows unwillingly
  }
  dragged_ += move;
  Pull(offset_ + move);
}

void ScrollView::OnEndDrag(const PointerEvent&) {
  if (dragged_ != Vec2(0)) hand_.Move(dragged_, Run::Get<Clock>().UnscaledFrameTime());
  held_ = false;
  speed_ = hand_.Speed();
  Scrolled();  // a list has kept its cells for the finger
}

void ScrollView::TakeBack() {
  SetOffset(heldFrom_);
  held_ = false;
  Scrolled();
}

void ScrollView::OnScroll(const PointerEvent& event) {
  if (!draggable) return;
  const Vec2 turned = vertical ? event.scroll : Vec2(event.scroll.y, 0);
  const Vec2 way = Vec2(turned.x, -turned.y) * kWheelStep * Vec2(horizontal ? -1.f : 0.f, vertical);
  if (wheelWay_ == Vec2(0)) speed_ = Vec2(0);  // it was thrown
  wheelWay_ = glm::clamp(offset_ + wheelWay_ + way, Vec2(0), Range()) - offset_;
}

Vec4 ScrollView::Beyond() {
  const Vec2 after = Range() - offset_;
  return {offset_.x, after.y, after.x, offset_.y};
}

void ScrollView::Paint(Painter& painter) {
  constexpr float kSoft = 40;  // a card that goes on beyond the edge isn't cut by a line
  painter.Clip(GetBox().Local());
  painter.Soften(GetBox().Local(), glm::clamp(Beyond(), Vec4(0), Vec4(kSoft)));
}
Visual::Hit ScrollView::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Missed;
}

}  // namespace engine
