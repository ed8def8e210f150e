// For developers only, in CameraExample: gives a camera two modes, with perspective and without, and goes
// softly from one to the other: on request, and at the space bar.
#pragma once
#include <memory>

#include "engine/ui/View.h"
#include "game/scene/camera/CameraOrtho.h"
#include "game/scene/camera/CameraPerspective.h"

namespace game {

// On the camera's object, which stands as the perspective mode begins.
class CameraModeSwitcher : public Component {
 public:
  CameraModeSwitcher(std::unique_ptr<CameraOrthoBase> ortho, const CameraBoundaries& area, bool orthoMode)
      : ortho_(std::move(ortho)), area_(area), orthoMode_(orthoMode) {}

  CameraBase& Active() { return orthoMode_ ? static_cast<CameraBase&>(*ortho_) : perspective_; }
  // The other mode takes over the point that is looked at, and about how much is seen.
  void TogglePerspective();

  void Awake() override;
  void Update() override;

 private:
  // 0 is without perspective, 1 with all of it.
  void Blend(float perspective);
  void HandOver();

  std::unique_ptr<CameraOrthoBase> ortho_;
  CameraPerspective perspective_;
  CameraBoundaries area_;
  bool orthoMode_;
  float fieldOfView_ = 0, blended_ = 0;
  Tween blend_;
  Subscriptions subscriptions_;
};

// Stands beside a Button, whose taps it passes on to the camera.
class ActionButton : public View {
 public:
  CameraEvents::Action action = CameraEvents::Action::SwitchPerspective;
  FIELDS(action)

  void Start() override;
};

}  // namespace game
