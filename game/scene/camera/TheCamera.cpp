#include "game/scene/camera/TheCamera.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/CameraShake.h"

namespace game {
namespace {

Vec3 AlongGround(Vec3 direction) {
  direction.y = 0;
  const float length = glm::length(direction);
  return length > 1e-5f ? direction / length : Vec3(0);
}

}  // namespace

Object* TheCamera::GetCamera() const {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  return camera ? camera->object : nullptr;
}

Hold TheCamera::SetCameraStatic() { return Run::Get<CameraPerspective>().disableMoves.Take(); }
bool TheCamera::GetCameraStatic() const { return bool(Run::Get<CameraPerspective>().disableMoves); }

Vec3 TheCamera::ViewCenter() const { return Run::Get<CameraPerspective>().FinalOffset(); }

Vec3 TheCamera::GetFacingFront() const {
  const Object* camera = GetCamera();
  return camera ? AlongGround(camera->Forward()) : Vec3(0);
}

Vec3 TheCamera::GetFacingRight() const {
  const Vec3 front = GetFacingFront();
  return {front.z, 0, -front.x};
}

void TheCamera::ShakeCamera(float delay) {
  Object* camera = GetCamera();
  if (!camera) return;
  auto* shake = camera->GetOrAdd<CameraShake>();
  Tween::Chain(shake, {Tween::Pause(delay / 1000), Tween::Call([shake] { shake->ShakeCamera(); })});
}

Quat TheCamera::GetFacingRotation() const {
  const Vec3 front = GetFacingFront();
  return FromEuler({0, glm::degrees(std::atan2(front.x, front.z)), 0});
}

float TheCamera::GetScreenFixForHeight() { return 1080 / Run::Get<Canvases>().Window().y; }
float TheCamera::GetScreenFixForWidth() { return 1920 / Run::Get<Canvases>().Window().x; }

bool TheCamera::IsInside(Vec2 windowPoint) {
  const Vec2 window = Run::Get<Canvases>().Window();
  return windowPoint.x >= 0 && windowPoint.y >= 0 && windowPoint.x < window.x && windowPoint.y < window.y;
}

void TheCamera::SetBlurred(bool blurred) {
  if (Camera* camera = Run::Get<Stage>().MainCamera()) camera->blurred = blurred;
}

}  // namespace game
