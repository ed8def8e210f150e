// The way to the home scene's camera: its lock, its direction and its shaking. What it looks at is led by
// CameraPerspective.
#pragma once
#include "engine/core/Holds.h"
#include "engine/scene/Object.h"

namespace game {

class TheCamera {
 public:
  // While it is held the player can't move it; features still can.
  Hold SetCameraStatic();
  bool GetCameraStatic() const;

  // The point on the ground in the middle of the view.
  Vec3 ViewCenter() const;
  // Along the ground, of length 1; nothing when it looks straight down.
  Vec3 GetFacingFront() const;
  Vec3 GetFacingRight() const;
  Quat GetFacingRotation() const;

  // Units of the interface for one pixel of the window, by its height and by its width.
  static float GetScreenFixForHeight();
  static float GetScreenFixForWidth();
  static bool IsInside(Vec2 windowPoint);

  // After so many milliseconds.
  void ShakeCamera(float delay);
  // The scene behind a window is blurred.
  void SetBlurred(bool blurred);

  Object* GetCamera() const;
};

}  // namespace game
