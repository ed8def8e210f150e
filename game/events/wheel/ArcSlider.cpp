/*
 * Draws the bent bar of progress, turns it under a finger and says where on it a share of its
 * length lies. Angles are in degrees, 0 to the right and growing upwards; each place is `start`
 * plus the current turn plus its share of kLength. Whatever changes the turn or the fill raises
 * onTurned, so that what hangs on the bar can be moved along.
 */
#include "game/events/wheel/ArcSlider.h"

#include "engine/render/Painter.h"

namespace game {

WIDGET(ArcSlider)

namespace {

// What is turned beyond these can't be seen.
constexpr float kLowest = -42, kHighest = 50;

Vec2 Towards(float degrees) { return {std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees))}; }

}  // namespace

bool ArcSlider::Turn(float angle) {
  // An angle out of range is refused, not cut to the limit.
  if (angle > 0 || angle < -kScale) return false;
  angle_ = angle;
  onTurned.Raise();
  return true;
}

void ArcSlider::LocationSlider(float value) {
  constexpr float kLate = 0.6f, kShowsTheLast = -19;
  // From 60 percent on the bar is turned down to show its end.
  Turn(value >= kLate ? kShowsTheLast : 0);
}

void ArcSlider::SetFill(float value) {
  fill_ = std::clamp(value, 0.f, 1.f);
  onTurned.Raise();
}

bool ArcSlider::Shows(float share) const {
  // Unturned, the upper end lies at -31 + 83.6 = 52.6 and is out of sight. Turned by -19 it comes
  // down to 33.6 and shows.
  const float at = start + angle_ + share * kLength;
  return at >= kLowest && at <= kHighest;
}

Vec2 ArcSlider::PointAt(float share) const { return Towards(start + angle_ + share * kLength) * radius; }

// --- Its looks ---

void ArcSlider::PaintPart(Painter& painter, float end, float width, const Color& color) const {
  const float from = std::max(start + angle_, kLowest);
  const float to = std::min(start + angle_ + end * kLength, kHighest);
  if (to <= from) return;
  // Ring takes its outer radius, then start and length as parts of a full circle, clockwise from
  // the top. A bar from -31 to 50 degrees starts at 40 / 360 and covers 81 / 360.
  painter.Ring({0, 0}, radius + width / 2, width, color, (90 - to) / 360, (to - from) / 360);
  // Round caps: a ring as thick as its own radius is a full disc.
  for (const float angle : {from, to}) painter.Ring(Towards(angle) * radius, width / 2, width / 2, color);
}

void ArcSlider::Paint(Painter& painter) {
  constexpr float kEdge = 4;
  PaintPart(painter, 1, width, palette::IdleEdge);
  PaintPart(painter, 1, width - 2 * kEdge, palette::Trough);
  if (fill_ > 0) PaintPart(painter, fill_, width - 2 * kEdge, palette::Chosen);
}

// --- Fingers ---

Visual::Hit ArcSlider::Test(Vec2 point) const {
  constexpr float kReach = 60;  // to both sides: as far as the chests
  // Measured from the bar's lower end as it is turned now, so the touchable part moves along with
  // it.
  const float angle = glm::degrees(std::atan2(point.y, point.x)) - start - angle_;
  const bool isNear = std::abs(glm::length(point) - radius) < kReach;
  return isNear && angle > 0 && angle < kLength ? Hit::Caught : Hit::Through;
}

void ArcSlider::OnBeginDrag(const PointerEvent& event) { localPos_ = object->ToLocal({event.position, 0}).y; }

void ArcSlider::OnDrag(const PointerEvent& event) {
  constexpr float kLeast = 2, kUnitsPerDegree = 10;
  const float height = object->ToLocal({event.position, 0}).y, moved = height - localPos_;
  // Small moves aren't lost: localPos_ stays, and they add up until they exceed 2 units.
  if (std::abs(moved) <= kLeast) return;
  localPos_ = height;
  // 50 units upwards turn the bar by 5 degrees. localPos_ has moved on even if Turn refuses, so
  // dragging back works at once.
  Turn(angle_ + moved / kUnitsPerDegree);
}

}  // namespace game
