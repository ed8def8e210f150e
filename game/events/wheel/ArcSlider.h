// A bar of progress that bends round the right side of the fortune wheel and carries the chests. A finger
// or two buttons turn it a little, to bring the last of them down. Its pivot is the middle of the bend.
#pragma once
#include "engine/core/Signal.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Visual.h"

namespace game {

class ArcSlider final : public Visual, public DragTarget {
 public:
  static constexpr float kLength = 83.6f;  // degrees from its lower end to the upper one
  static constexpr float kScale = 23;      // degrees that it can be turned

  float radius = 480, width = 30;
  float start = -31;  // of the lower end: degrees above the middle's height, to the right of it
  FIELDS(radius, width, start)

  // Angle or fill have changed.
  Signal<> onTurned;

  // 0 as it begins, down to -kScale: then the upper end can be seen.
  float Angle() const { return angle_; }
  // False, and nothing turns, for an angle beyond these.
  bool Turn(float angle);
  // Where there is most to see with that much of it full, 0 to 1.
  void LocationSlider(float value);
  // How much of it is full. `value` is of its whole length.
  float Fill() const { return fill_; }
  void SetFill(float value);
  // The place at that share of the bar's length, from the pivot, in the parent's directions however the bar
  // is turned.
  Vec2 PointAt(float share) const;
  bool Shows(float share) const;

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

 private:
  void PaintPart(Painter& painter, float end, float width, const Color& color) const;

  float angle_ = 0, fill_ = 0;
  float localPos_ = 0;  // the finger's height when the arc last turned, in units
};

}  // namespace game
