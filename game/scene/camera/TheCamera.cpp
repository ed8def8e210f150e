/*
 * Tells where the main camera looks and passes the player's and the features' wishes on to
 * CameraPerspective, which keeps the pose, the offset and the locks. The directions come from the
 * stage's main camera, looked up anew at each call, so they fall back to zero while there is none.
 * The cursor's lock is kept here, and the window hears of it when it changes.
 */
#include "game/scene/camera/TheCamera.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/CameraShake.h"

namespace game {
namespace {

// A view straight down leaves almost nothing in x and z, and dividing by that length would give
// NaN or a random direction; below the threshold the answer is zero instead.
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
  // The front turned by a quarter on the ground: (0, 0, 1) gives (1, 0, 0). It needs no
  // normalizing, and a zero front stays zero.
  return {front.z, 0, -front.x};
}

void TheCamera::ShakeCamera(float delay) {
  Object* camera = GetCamera();
  if (!camera) return;
  auto* shake = camera->GetOrAdd<CameraShake>();
  // The delay comes in milliseconds and the tween takes seconds, so 500 waits for 0.5.
  Tween::Chain(shake, {Tween::Pause(delay / 1000), Tween::Call([shake] { shake->ShakeCamera(); })});
}

Quat TheCamera::GetFacingRotation() const {
  const Vec3 front = GetFacingFront();
  // The yaw is measured from the z axis towards x: a front of (1, 0, 0) gives 90 degrees. A zero
  // front gives 0, so there is a valid rotation even without a camera.
  return FromEuler({0, glm::degrees(std::atan2(front.x, front.z)), 0});
}

void TheCamera::SetOffset(Vec3 offset) {
  LogInfo("当前偏移量----{} {} {}", offset.x, offset.y, offset.z);
  customOffset = offset;
}

Vec3 TheCamera::GetFacingDir() const {
  const Object* camera = GetCamera();
  return camera ? camera->Forward() : Vec3(0);
}

void TheCamera::SetLockMode(bool locked) {
  // Only a change reaches the window, so this may be called in every frame with the same value.
  if (std::exchange(isLocked_, locked) != locked) Run::Get<Window>().LockCursor(locked);
}

void TheCamera::ToggleLock() {
  if (freelookMode == FreelookMode::Toggle) SetLockMode(!isLocked_);
}

void TheCamera::HandleCameraRotate(float targetYaw) {
  auto& rig = Run::Get<CameraPerspective>();
  CameraBase::Pose turned = rig.GetPose();
  turned.yaw = targetYaw;
  // Goes a share of the remaining way, so the turn slows down near its goal: a frame of 0.02 s
  // covers a tenth. The cap keeps a frame longer than 0.2 s from overshooting.
  rig.SetPose(rig.GetPose().Towards(turned, std::min(Run::Get<Clock>().FrameTime() * 5, 1.f)));
}

Vec2 TheCamera::GetDirection(Vec2 way) { return glm::length(way) > 1e-5f ? glm::normalize(way) : Vec2(0); }

Vec3 TheCamera::TouchMoveCamera() {
  const Gesture& gesture = Run::Get<CameraPerspective>().GetGesture();
  const Vec2 way = GetDirection(gesture.to - gesture.from);
  return {way.x, 0, way.y};
}

void TheCamera::SetIsLockCameraCenter(bool on, Vec3 center) {
  // When it is off, the center is ignored and an earlier lock is dropped.
  Run::Get<CameraPerspective>().lockedCenter = on ? std::optional(center) : std::nullopt;
}

float TheCamera::SizeFrom(float distance) {
  constexpr float kFullSize = 38;
  // Up to a distance of 38 the size stays 1, and at 76 it is 0.5. The lower bound of 1 keeps a
  // distance of zero from dividing by zero.
  return std::min(kFullSize / std::max(distance, 1.f), 1.f);
}

float TheCamera::GetScreenFixForHeight() { return 1080 / Run::Get<Canvases>().Window().y; }
float TheCamera::GetScreenFixForWidth() { return 1920 / Run::Get<Canvases>().Window().x; }

bool TheCamera::IsInside(Vec2 windowPoint) {
  const Vec2 window = Run::Get<Canvases>().Window();
  // The far edges don't belong to the window: in one that is 1920 wide, x = 1919.5 is inside and
  // 1920 is not.
  return windowPoint.x >= 0 && windowPoint.y >= 0 && windowPoint.x < window.x && windowPoint.y < window.y;
}

}  // namespace game
