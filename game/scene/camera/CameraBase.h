// What all cameras over the ground share: they look at a point of it from a direction and a distance. Fingers
// drag, pinch, turn and tilt that pose within its bounds, and it glides on when they let go.
#pragma once
#include <functional>

#include <optional>
#include "engine/animation/Tween.h"
#include "engine/core/Holds.h"
#include "engine/ui/HandSpeed.h"
#include "game/scene/camera/CameraBoundaries.h"
#include "game/scene/camera/CameraEvents.h"
#include "game/scene/camera/Gesture.h"

namespace game {

// Round all that is drawn of an object and below it, and round its own place.
Bounds GetBoundsRecursive(const Object& object);

class CameraBase {
 public:
  // Looks down at `pitch` degrees, to the compass direction `yaw`.
  struct Pose {
    Vec3 center{0};
    float pitch = 45, yaw = 0, distance = 10;
    Quat Rotation() const { return FromEuler({pitch, yaw, 0}); }
    Vec3 Position() const { return center + Rotation() * Vec3(0, 0, -distance); }
    // The short way round.
    Pose Towards(const Pose& other, float part) const;
  };
  using InputMap = game::InputMap;

  virtual ~CameraBase() = default;

  // From here on it moves that camera's object, which stands as it begins, and answers CameraEvents.
  void Init(Object& camera, const CameraBoundaries& area);
  // Once a frame, while the scene is shown.
  void Update(float seconds);

  // --- Where it looks ---
  const Pose& GetPose() const { return pose_; }
  Vec3 FinalOffset() const { return pose_.center; }  // the point on the ground in the middle of the view
  float FinalDistance() const { return pose_.distance; }
  Vec2 PitchAndYaw() const { return {pose_.pitch, pose_.yaw}; }
  const Gesture& GetGesture() const { return gesture_; }
  // The projection.
  Mat4 GetMatrix() const;
  // It is being moved, by the player or by itself.
  bool GetCameraMove() const { return translating_ || isCameraMoving_; }

  // --- Leading it ---
  // At once, at a distance within its limits.
  void SetPose(const Pose& pose);
  void SetPositionByDistance(float distance) { SetPose({pose_.center, pose_.pitch, pose_.yaw, distance}); }
  // Leads the camera to where all of the target is seen.
  virtual void FocusCameraOnGameObject(Object& target) = 0;
  // Keeps it in the middle; with `andFocus` also wholly in sight.
  void FollowGameObject(Object* target, bool andFocus) { followed_ = target, fitsFollowed_ = andFocus; }
  void StopFollow() { followed_ = nullptr; }
  void SetGroundHeight(float height, float seconds = 0);
  // By so many pixels of a drag.
  void Rotate(Vec2 delta);
  void Tilt(float pixels);
  // Back to how it began, or to the pose that was given since.
  virtual void ResetCamera() { ResetCameraWithAnimation(); }
  void ResetCameraWithAnimation();
  void SetResetValues(const Pose& pose) { initial_ = pose; }

  // --- What the player may do ---
  Holds disableMoves;
  InputMap oneFingerDrag = InputMap::Translate, middleClickDrag = InputMap::Translate;
  // These pinch, twist and tilt while they are to rotate.
  InputMap twoFingerDrag = InputMap::Rotate, rightClickDrag = InputMap::Rotate;
  void ChangeTwoFingersInputMap(InputMap map) {
    twoFingerDrag = map, allowYawRotation = map == InputMap::Translate;
  }
  // While there is one, the view turns round it and doesn't leave it.
  std::optional<Vec3> lockedCenter;
  // For finding a fault: leaves out one part of a frame.
  enum class TestCode { Off, NoPan, NoWheel, NoPinch, NoPose } testCode = TestCode::Off;
  bool enableTranslationInertia = true, enableRotationInertia = false;
  // Both until the next Init.
  bool allowYawRotation = true, allowPitchRotation = true;
  std::optional<Vec2> yawMinMax;  // from 0 to 360; without them it turns all the way round
  Vec2 Distances() const { return minMaxDistance_; }
  void SetDistances(Vec2 minMax) { minMaxDistance_ = minMax; }

  // A CameraModeSwitcher has it wait: it answers no request, and leaves the camera's object alone.
  bool isInCharge = true;

 protected:
  CameraBase(Vec2 minMaxDistance, Vec2 pitchMinMax)
      : minMaxDistance_(minMaxDistance), pitchMinMax_(pitchMinMax) {}

  // The pose in which the camera's object stands.
  virtual Pose ReadPose() const;
  virtual void ApplyToCamera();
  // The distance from which all of it is seen.
  virtual float DistanceFor(const Object& target) const { return pose_.distance; }
  // Degrees for a pixel.
  virtual float GetRotationSensitivity() const;
  // What is seen at that point of the window stays there; without one, what is in the middle.
  void Zoom(float factor, std::optional<Vec2> about);
  // That point for two fingers.
  virtual std::optional<Vec2> PinchesAbout() const { return {}; }

  // To a place, or after an object on the way. Nothing happens, and nobody is told, when it looks there
  // already. Without `seconds` it takes the longer the farther that is. Who touches the scene takes it over.
  void Focus(Ref<Object> target, Vec3 place, float distance, std::optional<float> seconds,
             std::function<void()> onComplete);
  // `step` sets the pose for a part of the way, from 0 to 1. A gesture that begins meanwhile ends it.
  void Move(float seconds, std::function<void(float)> step, std::function<void()> onComplete);
  // Where it is by now. Whoever waits for its end is told when that would have been.
  void StopMove() { ++move_, isCameraMoving_ = false; }
  // On the ground, within the bounds.
  Vec3 Inside(Vec3 point) const;
  // The middle of that view once it has come back from what lies beyond the bounds.
  Vec3 RestingPlace(Pose pose) const;
  bool Ground(Vec2 windowPoint, Vec3& point) const;
  void Apply();

  Ref<Object> camera_;
  Pose pose_, initial_;
  bool mayPan_ = true;

 private:
  void AnswerRequests();
  void OnRequestButtonAction(const CameraEvents::OnRequestButtonAction& request);
  void Pan(float seconds);
  // What the drag that goes on is for.
  InputMap DragMap() const;
  void Glide(float seconds);
  void Wheel(float seconds);
  void Turn(float seconds);
  void Follow();
  Vec3 WayInside(const Pose& pose) const;

  CameraBoundaries area_;
  Vec2 minMaxDistance_, pitchMinMax_;
  float groundHeight_ = 0;
  bool translating_ = false, isCameraMoving_ = false;
  int move_ = 0;  // the number of the latest
  Gesture gesture_;
  Ref<Object> followed_;
  bool fitsFollowed_ = false;
  Subscriptions requests_, frozenByButton_;

  // A drag goes on for a moment after the finger has gone.
  HandSpeed<Vec3> hand_;
  Vec3 glideSpeed_{0};
  float glided_ = 0;    // the part of its time that is over
  float spin_ = 0;      // degrees a second
  float wheelWay_ = 0;  // what the wheel has yet to zoom, as the logarithm of a factor
  Vec2 wheelAt_{0};     // and the point of the window about which it does
};

}  // namespace game
