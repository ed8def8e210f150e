/*
 * Turns a pose into a camera without perspective and back. The pose's distance becomes half the
 * visible height, while the object itself stays at a fixed distance, and reading the pose reverses
 * that.
 */
#include "game/scene/camera/CameraOrtho.h"

#include "engine/stage/Camera.h"

namespace game {

CameraBase::Pose CameraOrthoBase::ReadPose() const {
  Pose pose = CameraBase::ReadPose();
  pose.pitch = pitch_;
  pose.distance = camera_->Get<Camera>()->halfHeight / kDistanceToSize;
  return pose;
}

void CameraOrthoBase::ApplyToCamera() {
  Camera& camera = *camera_->Get<Camera>();
  camera.orthographic = true;
  camera.halfHeight = Size();
  camera_->SetPosition(Pose{pose_.center, pose_.pitch, pose_.yaw, kFixedDistance}.Position());
  camera_->SetRotation(pose_.Rotation());
}

float CameraOrthoBase::DistanceFor(const Object& target) const {
  const Bounds box = GetBoundsRecursive(target);
  // The height counts twice and from y = 0, not from the bottom of the box. A box 3 by 4 on the
  // ground that reaches up to 6 gives the length of (3, 12, 4), 13, which is cut to 12: a distance
  // of 30.
  const float size = glm::length(Vec3(box.Size().x, 2 * box.max.y, box.Size().z));
  return std::clamp(size, kSizeMinMax.x, kSizeMinMax.y) / kDistanceToSize;
}

// What lies between the fingers stays there.
std::optional<Vec2> CameraOrthoBase::PinchesAbout() const {
  return GetGesture().device == Gesture::Device::TwoFingers ? std::optional(GetGesture().to) : std::nullopt;
}

void CameraOrthoBase::FocusCameraOnGameObject(Object& target) {
  if (GetBoundsRecursive(target).Size() != Vec3(0))
    Focus(&target, target.Position(), DistanceFor(target), 1, {});
}

}  // namespace game
