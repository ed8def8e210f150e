// Cameras without perspective. They stay at one distance, and their pose's distance stands for how much they
// show.
#pragma once
#include "game/scene/camera/CameraBase.h"

namespace game {

class CameraOrthoBase : public CameraBase {
 public:
  static constexpr float kDistanceToSize = 0.4f, kFixedDistance = 20;
  static constexpr Vec2 kSizeMinMax{1, 12};

  // Half of what it sees from bottom to top, in units.
  float Size() const { return pose_.distance * kDistanceToSize; }
  void FocusCameraOnGameObject(Object& target) override;

 protected:
  explicit CameraOrthoBase(float pitch)
      : CameraBase(kSizeMinMax / kDistanceToSize, {pitch, pitch}), pitch_(pitch) {}

  Pose ReadPose() const override;
  void ApplyToCamera() override;
  float DistanceFor(const Object& target) const override;
  std::optional<Vec2> PinchesAbout() const override;

 private:
  float pitch_;
};

class CameraIsometricOrtho : public CameraOrthoBase {
 public:
  CameraIsometricOrtho() : CameraOrthoBase(45) {}
};

class CameraTopDownOrtho : public CameraOrthoBase {
 public:
  CameraTopDownOrtho() : CameraOrthoBase(90) {}
};

}  // namespace game
