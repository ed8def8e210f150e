/*
 * Holds the view of the island as a pose, that is a point on the ground, two angles and a
 * distance, and derives the camera's place from it in Apply. Once a frame Update turns gestures
 * into changes of that pose, lets a released drag glide on, draws the corners of the view back
 * over the island and applies the result. BlendTo leads the pose over time instead, and while
 * isCameraMoving_ is set Update leaves it alone. Init has to come first, as it supplies the
 * camera, the area and the pose to return to.
 */
#include "game/home/CameraPerspective.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/home/PlayerControlsMouse.h"
#include "game/player/UnlockControlModule.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"

namespace game {
namespace {

constexpr float kMaxStep = 40;        // units that one frame's drag may move the view
constexpr float kDeadZone = 0.05f;    // of a squared step, before a drag begins
constexpr float kElasticity = 0.9f;   // how slowly the view's corners come back inside
constexpr float kPitchSpeed = 0.15f;  // degrees for a pixel
constexpr Vec2 kPitchMinMax(35, 75);
constexpr float kSteep = 60;  // from there on the far corners are kept inside, too
constexpr float kResetSeconds = 1;
// The speed of a glide in steps, its length in such speeds, and how long it takes for each.
constexpr float kGlideForce = 80, kGlideMost = 1, kGlideLength = 40, kGlideSeconds = 2;

// Shortens without changing the direction. A zero step comes back as it is, so nothing is divided
// by zero.
Vec3 AtMost(Vec3 step, float length) {
  const float now = glm::length(step);
  return now > length ? step * (length / now) : step;
}

}  // namespace

Vec3 CameraPerspective::Pose::Position() const {
  return center + FromEuler({pitch, yaw, 0}) * Vec3(0, 0, -distance);
}

void CameraPerspective::Init(Object& camera, const Bounds& area) {
  camera_ = &camera;
  area_ = area;
  const Vec3 angles = ToEuler(camera.Rotation()), from = camera.Position();
  // The way along the line of sight down to y = 0: at height 30 and a pitch of 30 degrees it is 30
  // / 0.5 = 60. The camera must look downwards, as a pitch of 0 would divide by zero.
  const float distance = from.y / std::sin(glm::radians(angles.x));
  initial_ = {from + camera.Forward() * distance, angles.x, angles.y, distance};
  pose_ = initial_;
  mayTurn_ = true;
  isFishing_ = translating_ = isCameraMoving_ = disableMoves = false;
  glideSpeed_ = Vec3(0);
}

// --- Gestures ---

void CameraPerspective::Update(float seconds) {
  // Read even when the result is ignored below, because each reading starts from the one before.
  gesture_ = Gesture::Read(gesture_);
  if (!camera_) return;
  if (disableMoves || isCameraMoving_) {
    // Dropped, so that an old glide does not go on once the player has control again.
    glideSpeed_ = Vec3(0);
    return;
  }
  Vec3 from(0), to(0);
  if (gesture_.drags && !isFishing_ && Ground(gesture_.from, from) && Ground(gesture_.to, to)) {
    const Vec3 step = AtMost(to - from, kMaxStep);
    // Small movements of a finger are none.
    if (translating_ || glm::dot(step, step) >= kDeadZone) Pan(step, seconds);
  } else if (!gesture_.drags) {
    // Letting go is what allows Glide to start; it waits while this flag is set.
    translating_ = false;
  }
  if (gesture_.turns) Turn(gesture_);
  if (gesture_.zoom != 1) SetDistance(pose_.distance * gesture_.zoom);
  Glide(seconds);
  KeepCornersInside(seconds);
  Apply();
}

void CameraPerspective::Pan(Vec3 step, float seconds) {
  translating_ = true;
  // The centre moves against the finger, so the ground seems to follow it.
  pose_.center = Inside(pose_.center - step);
  glideStart_ = pose_.center;
  // A step of 0.5 in a 1/60 s frame gives 0.5 * 60 / 80 = 0.375; a step of 2 would give 1.5 and is
  // cut to 1. The lower bound on seconds guards against a frame of no length.
  glideSpeed_ = AtMost(-step / (std::max(seconds, 1e-3f) * kGlideForce), kGlideMost);
  glideTime_ = 0;
}

void CameraPerspective::Turn(const Gesture& gesture) {
  if (!mayTurn_) return;
  pose_.yaw += gesture.twist;
  // A tilt of 100 pixels is 15 degrees. Pitch stays between 35 and 75, while yaw may run past 360.
  pose_.pitch = std::clamp(pose_.pitch - gesture.tilt * kPitchSpeed, kPitchMinMax.x, kPitchMinMax.y);
}

void CameraPerspective::Glide(float seconds) {
  // Faster glides last longer: a speed of 0.375 takes 0.75 s and covers 15 units, the full speed
  // of 1 takes 2 s and covers 40.
  const float length = glm::length(glideSpeed_) * kGlideSeconds;
  if (translating_ || length == 0) return;
  glideTime_ += seconds;
  const float left = 1 - std::min(glideTime_ / length, 1.f);
  // Slows down towards the end: at half the time `left` is 0.5, and 1 - 0.125 = 87.5% of the way
  // is done.
  pose_.center = Inside(glideStart_ + glideSpeed_ * kGlideLength * (1 - left * left * left));
  if (left == 0) glideSpeed_ = Vec3(0);
}

// What lies beyond the island is only seen for a moment.
void CameraPerspective::KeepCornersInside(float seconds) {
  const Vec2 window = Run::Get<Canvases>().Window();
  Vec3 correction(0);
  for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    Vec3 ground(0);
    // The two corners with y = 0 always count, the others only above a pitch of 60. A corner whose
    // ray misses the floor adds nothing.
    if ((corner.y == 0 || pose_.pitch > kSteep) && Ground(corner * window, ground))
      correction += Inside(ground) - ground;
  }
  if (correction == Vec3(0)) return;
  // At 60 frames a second this takes back about a tenth of the overshoot per frame. The cap at 1
  // keeps a long frame from overshooting to the other side.
  pose_.center += correction * std::min(seconds * (1 - kElasticity) * 60, 1.f);
  glideStart_ = pose_.center;
}

// --- Leading it ---

void CameraPerspective::BlendTo(Pose target, float seconds, std::function<void()> onComplete) {
  const auto end = [this, onComplete = std::move(onComplete)] {
    if (onComplete) onComplete();
    isCameraMoving_ = false;
  };
  isCameraMoving_ = true;
  // Blends from a copy of the pose at the start, not from the changing one, so t is a share of the
  // whole way.
  const auto step = [this, start = pose_, target](const float& t) {
    // Yaw takes the shorter way round: from 350 to 10 the remainder of -340 is 20, so it turns 20
    // degrees forwards. The centre is kept inside the area at each step.
    pose_ = {Inside(glm::mix(start.center, target.center, t)), glm::mix(start.pitch, target.pitch, t),
             start.yaw + std::remainder(target.yaw - start.yaw, 360.f) * t,
             glm::mix(start.distance, target.distance, t)};
    Apply();
  };
  // Without a duration the pose is reached and onComplete called before this returns.
  if (seconds <= 0) {
    step(1);
    end();
  } else {
    Tween::Value<float>(camera_, 0, 1, seconds, step, {.ease = Ease::InOutCubic, .onComplete = end});
  }
}

void CameraPerspective::FocusCameraOnGameObject(Vec3 center, CameraFocus focus) {
  // Set before the early return, so the fishing mode changes even if the camera is already in
  // place.
  isFishing_ = focus.isFishing;
  // The pose's centre lies on the ground; a target's own height would shift the view.
  center.y = 0;
  if (!camera_ || (glm::distance(center, pose_.center) < 1e-5f && focus.distance == pose_.distance)) return;
  Pose target = pose_;
  target.center = center;
  target.distance = focus.distance;
  BlendTo(target, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObject(Object& target, CameraFocus focus) {
  FocusCameraOnGameObject(target.Position(), std::move(focus));
}

void CameraPerspective::FocusOnPlot(Object& plot) {
  const bool keepsDistance =
      GameManager::GuideModule().IsInGuide() ||
      GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::PlantFocusCamera);
  // Passing the present distance means that the camera only travels and does not zoom.
  FocusCameraOnGameObject(plot, {.distance = keepsDistance ? pose_.distance : kTargetDistance});
}

void CameraPerspective::FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size) {
  constexpr float kBoard = 12;
  // `distance` is meant for a board of 12: a size of 24 doubles it. isFishing_ is handed on
  // because the focus call overwrites it.
  FocusCameraOnGameObject(
      board, {.distance = distance * size / kBoard, .seconds = seconds, .isFishing = isFishing_});
}

void CameraPerspective::MoveCameraTo(Vec3 center, float distance, float part) {
  // A share of what is still left, not of the whole way: two calls with 0.5 cover 75%.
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
    // Here the camera stays put and the centre moves. The new angles and this distance must be in
    // the pose first, as the next line measures the offset with them.
    pose_.distance = from.y / std::sin(glm::radians(pitch));
    pose_.center = from - (pose_.Position() - pose_.center);
  }
  Apply();
}

void CameraPerspective::ResetCameraWithAnimation() { BlendTo(initial_, kResetSeconds, {}); }

void CameraPerspective::ResetCamera() {
  pose_ = initial_;
  // Starts 1000 units further out, so the blend back is a flight towards the island. It works
  // because BlendTo begins at the current pose.
  pose_.distance += 1000;
  ResetCameraWithAnimation();
}

// --- Geometry ---

void CameraPerspective::SetDistance(float distance) {
  pose_.distance = std::clamp(distance, minMaxDistance_.x, minMaxDistance_.y);
}

Vec3 CameraPerspective::Inside(Vec3 point) const {
  // Only x and z are limited; the height is passed through.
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
