// The camera over the island: fingers drag, pinch, turn and tilt it within the island's bounds, and features
// lead it to what the player shall see.
#pragma once
#include <functional>

#include "engine/animation/Tween.h"
#include "engine/core/Holds.h"
#include "engine/scene/Object.h"
#include "game/scene/camera/Gesture.h"

namespace game {

// How the camera is led somewhere.
struct CameraFocus {
  float distance = 38;
  float seconds = 1;       // 0: at once
  bool isFishing = false;  // the player can't drag it away until the next focus
  std::function<void()> onComplete;
};

class CameraPerspective {
 public:
  static constexpr float kTargetDistance = 38;  // the usual one to look at something

  // From here on it moves that camera's object, which stands as it begins. It looks at nothing beyond `area`.
  void Init(Object& camera, const Bounds& area);
  // Once a frame, while the scene is shown.
  void Update(float seconds);

  // --- Where it looks ---
  Vec3 FinalOffset() const { return pose_.center; }  // the point on the ground in the middle of the view
  float FinalDistance() const { return pose_.distance; }
  Vec2 PitchAndYaw() const { return {pose_.pitch, pose_.yaw}; }
  // It is being moved, by the player or by itself.
  bool GetCameraMove() const { return translating_ || isCameraMoving_; }

  // --- Leading it ---
  // Keeps its direction. Nothing happens, and nobody is told, when it looks there already.
  void FocusCameraOnGameObject(Vec3 center, CameraFocus focus = {});
  // Follows the object on the way.
  void FocusCameraOnGameObject(Object& target, CameraFocus focus = {});
  void FocusCameraOnGameObjectNoDistance(Object& target);
  // To a plot that the player has tapped; who knows the game well keeps their distance.
  void FocusOnPlot(Object& plot);
  // So far away that a board of that size fits in.
  void FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size);
  // A part of the way, at once.
  void MoveCameraTo(Vec3 center, float distance, float part);
  // A thing is dragged to the edge of the screen: on by the ground between there and the finger.
  void MoveBoundCamera(Vec2 windowPoint);
  // Looks from there at the same point (aroundCenter), or turns where it stands.
  void RotaryCamera(float pitch, float yaw, bool aroundCenter);
  // Back to how it began.
  void ResetCameraWithAnimation();
  // Flies in from far away.
  void ResetCamera();

  // --- What the player may do ---
  Holds disableMoves;
  void SetIslandMode() { mayTurn_ = false; }  // until the next Init
  Vec2 Distances() const { return minMaxDistance_; }
  void SetDistances(Vec2 minMax) { minMaxDistance_ = minMax; }

 private:
  // Looks down at `pitch` degrees, to the compass direction `yaw`.
  struct Pose {
    Vec3 center{0};
    float pitch = 45, yaw = 0, distance = 10;
    Vec3 Position() const;
  };
  void Pan(float seconds);
  void Turn();
  void KeepCornersInside(float seconds);
  void Glide(float seconds);
  void Focus(Ref<Object> target, Vec3 place, CameraFocus focus);
  // `step` sets the pose for a part of the way, from 0 to 1. No gesture counts meanwhile.
  void Move(float seconds, std::function<void(float)> step, std::function<void()> onComplete);
  Vec3 Inside(Vec3 point) const;
  bool Ground(Vec2 windowPoint, Vec3& point) const;
  void Apply();

  Ref<Object> camera_;
  Bounds area_;
  Pose pose_, initial_;
  Vec2 minMaxDistance_{22, 90};
  bool mayTurn_ = true, isFishing_ = false;
  bool translating_ = false, isCameraMoving_ = false;
  int move_ = 0;  // the number of the latest
  Gesture gesture_;

  // A drag goes on for a moment after the finger has gone.
  Vec3 glideSpeed_{0};
  float glided_ = 0;  // the part of its time that is over
};

}  // namespace game
