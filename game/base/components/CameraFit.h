// Components that fit cameras to the window, and things to cameras.
#pragma once
#include "engine/core/Run.h"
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

// Lets a camera show as much to both sides as it does on an upright phone or, in wider windows, tablet.
class VertMinusCameraFov : public Component {
 public:
  float designTimeVerticalFieldOfView = 60;  // degrees

  static float AdjustFieldOfView(float designTimeVerticalFieldOfView) {
    const float aspect = ScreenKit::GetAspectRatio(), design = aspect > 9 / 16.f ? 3 / 4.f : 9 / 16.f;
    return glm::degrees(
        2 * std::atan(std::tan(glm::radians(designTimeVerticalFieldOfView) / 2) * design / aspect));
  }
  void Update() override {
    object->Get<Camera>()->fieldOfView = AdjustFieldOfView(designTimeVerticalFieldOfView);
  }
};

// Turns its object so that the camera sees it flat from the front.
class LookAtCamera : public Component {
 public:
  Ref<Camera> lookCamera;

  // The function gives a camera to each component that is enabled without one.
  static void SetGetLookCameraFunc(std::function<Camera*()> func) {
    Run::Get<Source>().get = std::move(func);
  }

  void OnEnable() override {
    if (const auto& get = Run::Get<Source>().get; !lookCamera && get) lookCamera = get();
  }
  void LateUpdate() override {
    if (lookCamera) object->SetRotation(lookCamera->object->Rotation());
  }

 private:
  struct Source {
    std::function<Camera*()> get;
  };
};

}  // namespace game
