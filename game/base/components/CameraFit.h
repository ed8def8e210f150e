// Components that fit cameras to the window, and things to cameras.
#pragma once
#include "engine/stage/Camera.h"
#include "game/base/kits/ScreenKit.h"

namespace game {

// Lets an orthographic camera show the same width in a window of any shape.
class ResizeCamera : public Component {
 public:
  float minSize = 0;  // it shows at least that far up and down from the middle

  void Update() override {
    constexpr float kHalfWidth = 5.4f;  // units
    object->Get<Camera>()->halfHeight = std::max(minSize, kHalfWidth / ScreenKit::GetAspectRatio());
  }
};

// Lets a camera show as much to both sides as it does in a window of the reference's shape.
class VertMinusCameraFov : public Component {
 public:
  float designTimeVerticalFieldOfView = 60;  // degrees

  void Update() override {
    object->Get<Camera>()->fieldOfView = ScreenKit::AdjustFieldOfView(designTimeVerticalFieldOfView);
  }
};

// Turns its object so that the camera sees it flat from the front.
class LookAtCamera : public Component {
 public:
  Ref<Camera> lookCamera;

  void LateUpdate() override {
    if (lookCamera) object->SetRotation(lookCamera->object->Rotation());
  }
};

}  // namespace game
