// The cameras without perspective, tried out over the home island, and the switch to the usual kind.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/View.h"
#include "game/scene/camera/CameraOrtho.h"

namespace game {

class CameraExample : public View {
 public:
  Part<Button> isometricBtn, topDownBtn;
  FIELDS(isometricBtn, topDownBtn)

  void Start() override;
  void OnDestroy() override;

 private:
  // A camera of its own, which takes the place of the usual one.
  void Begin(std::unique_ptr<CameraOrthoBase> ortho);
  void EndRig();

  Ref<Object> usual_, rig_;
  Subscriptions subscriptions_;
};

}  // namespace game
