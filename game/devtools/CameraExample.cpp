/*
 * Switches off the usual camera and puts a second one in its place, at the same position and
 * rotation, running an orthographic mode. Each button replaces that whole rig, and OnDestroy
 * removes it and switches the usual camera on again.
 */
#include "game/devtools/CameraExample.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "game/scene/camera/CameraModeSwitcher.h"
#include "game/scene/camera/TheCamera.h"

namespace game {

VIEW(CameraExample, View)

void CameraExample::Start() {
  usual_ = Run::Get<TheCamera>().GetCamera();
  // Leaving here also leaves both buttons without handlers, so Begin is not reached without a
  // camera to copy from.
  if (!usual_) return;  // there is no island yet
  usual_->Get<Camera>()->SetEnabled(false);
  subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();
  isometricBtn->onClick.Add([this] { Begin(std::make_unique<CameraIsometricOrtho>()); });
  topDownBtn->onClick.Add([this] { Begin(std::make_unique<CameraTopDownOrtho>()); });
  Begin(std::make_unique<CameraIsometricOrtho>());
}

void CameraExample::OnDestroy() {
  EndRig();
  if (usual_) usual_->Get<Camera>()->SetEnabled(true);
}

void CameraExample::Begin(std::unique_ptr<CameraOrthoBase> ortho) {
  EndRig();
  if (!usual_) return;  // it has gone with its scene
  const CameraBoundaries kIsland{{Vec3(-150), Vec3(150)}};
  rig_ = Object::Create("CameraExample");
  rig_->Add<Camera>();
  rig_->SetPosition(usual_->Position());
  rig_->SetRotation(usual_->Rotation());
  rig_->Add<CameraModeSwitcher>(std::move(ortho), kIsland, true);
}

void CameraExample::EndRig() {
  if (rig_) rig_->Destroy();
  rig_ = nullptr;
}

}  // namespace game
