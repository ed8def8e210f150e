/*
 * Compares this frame's touches or mouse with the gesture of the frame before, and yields either a
 * drag or a turn with zoom, twist and tilt. Read keeps no state of its own, so each result has to
 * come back as `last` in the next frame. A drag or turn that has just begun moves nothing, because
 * there is no earlier point to measure from.
 */
#include "game/home/Gesture.h"

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Pointer.h"

namespace game {
namespace {

constexpr float kWheelStep = 0.1f;   // of the distance, for a notch
constexpr float kTurnSpeed = 0.25f;  // degrees for a pixel with the right mouse button

float Angle(Vec2 line) { return glm::degrees(std::atan2(line.x, line.y)); }

}  // namespace

Gesture Gesture::Read(const Gesture& last) {
  const Input& input = Run::Get<Input>();
  const Pointers& pointers = Run::Get<Pointers>();
  Gesture now;
  for (const Input::Touch& touch : input.Touches()) {
    if (now.fingers_ < 2 && !pointers.BeganOverUi(touch.finger)) now.points_[now.fingers_++] = touch.position;
  }

  const bool isMouse = input.Touches().empty();
  const Vec2 mouse = input.MousePosition();
  const bool mouseDrags = isMouse && (input.IsHeld(MouseButton::Left) || input.IsHeld(MouseButton::Middle)) &&
                          !pointers.BeganOverUi(PointerEvent::kMouseLeft);
  if (now.fingers_ == 1 || mouseDrags) {
    now.drags = true;
    now.to = isMouse ? mouse : now.points_[0];
    now.from = last.drags ? last.to : now.to;
  } else if (now.fingers_ == 2 && last.fingers_ == 2) {
    const Vec2 line = now.points_[1] - now.points_[0], before = last.points_[1] - last.points_[0];
    now.turns = true;
    // Fingers that spread from 100 to 200 pixels give 0.5. The floor of one pixel avoids a
    // division by zero when they meet.
    now.zoom = glm::length(before) / std::max(glm::length(line), 1.f);
    // Wraps the difference into -180 to 180: from 179 to -179 degrees is a twist of 2, not -358.
    now.twist = std::remainder(Angle(line) - Angle(before), 360.f);
    now.tilt = (now.points_[0].y + now.points_[1].y - last.points_[0].y - last.points_[1].y) / 2;
  } else if (isMouse && input.IsHeld(MouseButton::Right)) {
    now.turns = true;
    now.to = mouse;
    const Vec2 moved = last.turns ? mouse - last.to : Vec2(0);
    now.twist = moved.x * kTurnSpeed;
    now.tilt = moved.y;
  }
  for (const InputEvent& event : input.Events()) {
    if (event.kind == InputEvent::Kind::Wheel && !pointers.IsOverUi(PointerEvent::kMouseLeft))
      now.zoom *= 1 - event.wheel.y * kWheelStep;
  }
  return now;
}

}  // namespace game
