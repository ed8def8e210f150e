// The way to the home scene's camera: its lock, its direction and its shaking. What it looks at is led by
// CameraPerspective.
#pragma once
#include "engine/core/Holds.h"
#include "engine/scene/Object.h"

namespace game {

// When the mouse turns the view without a cursor.
enum class FreelookMode { Hold = 0, Toggle = 10, Always = 20, Never = 30 };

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
  // Also downwards.
  Vec3 GetFacingDir() const;

  // --- Looking round freely ---
  FreelookMode freelookMode = FreelookMode::Hold;
  // Of the mouse's cursor.
  void SetLockMode(bool locked);
  void ToggleLock();
  bool IsLocked() const { return isLocked_; }
  // A frame's step towards that compass direction, in degrees.
  void HandleCameraRotate(float targetYaw);
  // Of length 1, or nothing: that way, and the way of a single finger that drags the view, as x and z.
  static Vec2 GetDirection(Vec2 way);
  static Vec3 TouchMoveCamera();

  // --- Whom it follows. Without anybody, the middle of the view stands in ---
  Ref<Object> target;
  Vec3 customOffset{0};
  void SetOffset(Vec3 offset);
  Vec3 GetTargetPos() const { return target ? target->Position() : ViewCenter(); }
  Quat GetTargetRotation() const { return target ? target->Rotation() : GetFacingRotation(); }
  Vec3 GetTargetPosOffsetFace(float distance) const { return GetTargetPos() + GetFacingFront() * distance; }
  // The player can turn and zoom round that point, but not leave it.
  static void SetIsLockCameraCenter(bool on, Vec3 center);

  // How large to draw what belongs to a thing that is so far away: from afar it shrinks with the island.
  static float SizeFrom(float distance);
  // Units of the interface for one pixel of the window, by its height and by its width.
  static float GetScreenFixForHeight();
  static float GetScreenFixForWidth();
  static bool IsInside(Vec2 windowPoint);

  // After so many milliseconds.
  void ShakeCamera(float delay);

  Object* GetCamera() const;

 private:
  bool isLocked_ = false;
};

}  // namespace game
