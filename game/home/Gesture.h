// How fingers or the mouse move the view in this frame. Fingers that came down on a button don't count.
#pragma once
#include "engine/core/Math.h"

namespace game {

struct Gesture {
  // One finger, or the left or middle mouse button.
  bool drags = false;
  Vec2 from{0}, to{0};  // window pixels

  // Two fingers, the wheel or the right mouse button.
  float zoom = 1;   // above 1: the distance grows
  float twist = 0;  // degrees, clockwise
  float tilt = 0;   // pixels upwards
  bool turns = false;

  // Of this frame, which comes after `last`.
  static Gesture Read(const Gesture& last);

 private:
  int fingers_ = 0;
  Vec2 points_[2]{};
};

}  // namespace game
