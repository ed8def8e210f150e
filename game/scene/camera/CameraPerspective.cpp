#include "game/scene/camera/CameraPerspective.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kMaxStep = 40;        // units that one frame's drag may move the view
constexpr float kDeadZone = 0.05f;    // of the squared way on the ground, before a drag begins
constexpr float kElasticity = 0.9f;   // how slowly the view's corners come back inside
constexpr float kPitchSpeed = 0.25f;  // degrees for a pixel, where the view is 90 degrees high
constexpr Vec2 kPitchMinMax(35, 75);
constexpr float kSteep = 60;  // from there on the far corners are kept inside, too
constexpr float kResetSeconds = 1;
// The speed of a glide in steps, its length in such speeds, and how long it takes for each.
constexpr float kGlideForce = 80, kGlideMost = 1, kGlideLength = 40, kGlideSeconds = 2;

Vec3 AtMost(Vec3 step, float length) {
  const float now = glm::length(step);
  return now > length ? step * (length / now) : step;
}

Vec3 OnGround(Vec3 place) { return {place.x, 0, place.z}; }

}  // namespace

Vec3 CameraPerspective::Pose::Position() const {
  return center + FromEuler({pitch, yaw, 0}) * Vec3(0, 0, -distance);
}

void CameraPerspective::Init(Object& camera, const Bounds& area) {
  camera_ = &camera;
  area_ = area;
  const Vec3 angles = ToEuler(camera.Rotation()), from = camera.Position();
  const float distance = from.y / std::sin(glm::radians(angles.x));
  initial_ = {from + camera.Forward() * distance, angles.x, angles.y, distance};
  pose_ = initial_;
  mayTurn_ = true;
  isFishing_ = translating_ = isCameraMoving_ = false;
  glideSpeed_ = Vec3(0);
  ++move_;
}

// --- Gestures ---

void CameraPerspective::Update(float seconds) {
  gesture_ = Gesture::Read(gesture_);
  if (!camera_) return;
  const bool isFree = !disableMoves && !isCameraMoving_;
  translating_ &= isFree && gesture_.drags;
  if (!isFree) {
    glideSpeed_ = Vec3(0);
    // A finger that is still down drags on from where it is then.
    gesture_.start = gesture_.to;
    return;
  }
  if (gesture_.drags && !isFishing_)
    Pan(seconds);
  else
    Glide(seconds);
  Turn();
  // Also after a feature has led it beyond its limits.
  pose_.distance = std::clamp(pose_.distance * gesture_.zoom, minMaxDistance_.x, minMaxDistance_.y);
  KeepCornersInside(seconds);
  Apply();
}

void CameraPerspective::Pan(float seconds) {
  glideSpeed_ = Vec3(0);
  Vec3 from(0), to(0);
  // Small movements of a finger are none, until they add up.
  if (!Ground(translating_ ? gesture_.from : gesture_.start, from) || !Ground(gesture_.to, to)) return;
  const Vec3 step = AtMost(from - to, kMaxStep);
  if (!translating_ && glm::dot(step, step) < kDeadZone) return;
  pose_.center = Inside(pose_.center + step);
  if (std::exchange(translating_, true))
    glideSpeed_ = AtMost(step / (std::max(seconds, 1e-3f) * kGlideForce), kGlideMost);
  glided_ = 0;
}

void CameraPerspective::Turn() {
  if (!mayTurn_) return;
  pose_.yaw += gesture_.twist;
  if (gesture_.tilt == 0) return;
  const float speed = kPitchSpeed * camera_->Get<Camera>()->fieldOfView / 90;
  pose_.pitch = std::clamp(pose_.pitch - gesture_.tilt * speed, kPitchMinMax.x, kPitchMinMax.y);
}

void CameraPerspective::Glide(float seconds) {
  const float duration = glm::length(glideSpeed_) * kGlideSeconds;
  if (duration == 0) return;
  const auto wayLeft = [this] { return std::pow(1 - glided_, 3.f); };
  const float before = wayLeft();
  glided_ = std::min(glided_ + seconds / duration, 1.f);
  pose_.center = Inside(pose_.center + glideSpeed_ * kGlideLength * (before - wayLeft()));
  if (glided_ == 1) glideSpeed_ = Vec3(0);
}

// What lies beyond the island is only seen for a moment.
void CameraPerspective::KeepCornersInside(float seconds) {
  const Vec2 window = Run::Get<Canvases>().Window();
  Vec3 correction(0);
  for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    Vec3 ground(0);
    if ((corner.y == 0 || pose_.pitch > kSteep) && Ground(corner * window, ground))
      correction += Inside(ground) - ground;
  }
  pose_.center += correction * std::min(seconds * (1 - kElasticity) * 60, 1.f);
}

// --- Leading it ---

void CameraPerspective::Move(float seconds, std::function<void(float)> step,
                             std::function<void()> onComplete) {
  // A later move takes the camera over, but whoever waits for this one is still told.
  const int move = ++move_;
  isCameraMoving_ = true;
  const auto apply = [this, move, step = std::move(step)](const float& t) {
    if (move != move_) return;
    step(t);
    Apply();
  };
  const auto end = [this, move, onComplete = std::move(onComplete)] {
    if (move == move_) isCameraMoving_ = false;
    if (onComplete) onComplete();
  };
  if (seconds <= 0) {
    apply(1);
    end();
  } else {
    Tween::Value<float>(camera_, 0, 1, seconds, apply, {.ease = Ease::InOutCubic, .onComplete = end});
  }
}

void CameraPerspective::Focus(Ref<Object> target, Vec3 place, CameraFocus focus) {
  isFishing_ = focus.isFishing;
  const bool isThere =
      glm::distance(OnGround(place), pose_.center) < 1e-5f && focus.distance == pose_.distance;
  if (!camera_ || (isThere && !isCameraMoving_)) return;
  const auto step = [this, target, place, start = pose_, distance = focus.distance](float t) mutable {
    if (target) place = target->Position();
    pose_.center = Inside(glm::mix(start.center, OnGround(place), t));
    pose_.distance = glm::mix(start.distance, distance, t);
  };
  Move(focus.seconds, step, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObject(Vec3 center, CameraFocus focus) {
  Focus(nullptr, center, std::move(focus));
}

void CameraPerspective::FocusCameraOnGameObject(Object& target, CameraFocus focus) {
  Focus(&target, target.Position(), std::move(focus));
}

void CameraPerspective::FocusCameraOnGameObjectNoDistance(Object& target) {
  FocusCameraOnGameObject(target, {.distance = pose_.distance});
}

void CameraPerspective::FocusOnPlot(Object& plot) {
  if (GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::PlantFocusCamera))
    FocusCameraOnGameObjectNoDistance(plot);
  else
    FocusCameraOnGameObject(plot);
}

void CameraPerspective::FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size) {
  constexpr float kBoard = 12;
  FocusCameraOnGameObject(
      board, {.distance = distance * size / kBoard, .seconds = seconds, .isFishing = isFishing_});
}

void CameraPerspective::MoveCameraTo(Vec3 center, float distance, float part) {
  const float t = std::clamp(part, 0.f, 1.f);
  pose_.center = Inside(glm::mix(pose_.center, center, t));
  pose_.distance = glm::mix(pose_.distance, distance, t);
  Apply();
}

void CameraPerspective::MoveBoundCamera(Vec2 windowPoint) {
  Vec3 edge(0), finger(0);
  if (!Ground(windowPoint, edge) || !Ground(Run::Get<PlayerControlsMouse>().Position(), finger)) return;
  pose_.center = Inside(pose_.center + AtMost(edge - finger, kMaxStep));
  Apply();
}

void CameraPerspective::RotaryCamera(float pitch, float yaw, bool aroundCenter) {
  const Vec3 from = pose_.Position();
  pose_.pitch = pitch;
  pose_.yaw = yaw;
  if (!aroundCenter) {
    pose_.distance = from.y / std::sin(glm::radians(pitch));
    pose_.center = from - (pose_.Position() - pose_.center);
  }
  Apply();
}

void CameraPerspective::ResetCameraWithAnimation() {
  const auto step = [this, start = pose_](float t) {
    pose_ = {glm::mix(start.center, initial_.center, t), glm::mix(start.pitch, initial_.pitch, t),
             start.yaw + std::remainder(initial_.yaw - start.yaw, 360.f) * t,
             glm::mix(start.distance, initial_.distance, t)};
  };
  Move(kResetSeconds, step, {});
}

void CameraPerspective::ResetCamera() {
  pose_ = initial_;
  pose_.distance += 1000;
  ResetCameraWithAnimation();
}

// --- Geometry ---

Vec3 CameraPerspective::Inside(Vec3 point) const {
  const Vec3 inside = glm::clamp(point, area_.min, area_.max);
  return {inside.x, point.y, inside.z};
}

bool CameraPerspective::Ground(Vec2 windowPoint, Vec3& point) const {
  return PlayerControlsMouse::RaycastFloor(windowPoint, point);
}

void CameraPerspective::Apply() {
  if (!camera_) return;
  camera_->SetPosition(pose_.Position());
  camera_->SetRotation(FromEuler({pose_.pitch, pose_.yaw, 0}));
}

}  // namespace game
