#include "game/scene/camera/CameraBase.h"

#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Drawable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Seen.h"
#include "game/shell/Situation.h"

namespace game {
namespace {

constexpr float kMostSpeed = 2400;   // units a second by which a drag moves the view
constexpr float kDeadZone = 0.05f;   // of the squared way on the ground, before a drag begins
constexpr float kTurnSpeed = 0.25f;  // degrees for a pixel, where the view is 90 degrees high
constexpr float kSteep = 60;         // from there on the far corners are kept inside, too
constexpr float kResetSeconds = 1;
// Of its distance: when it has been led so far, something else lies under a finger.
constexpr float kPassingBy = 0.05f;
constexpr float kSpinLeft = 0.02f;  // of its speed, after a second
// How long it is led: a step aside, and as far as it sees or farther.
constexpr float kNearSeconds = 0.25f, kFarSeconds = 0.8f;

// The fastest glide, in units a second, and how long that one takes.
constexpr float kGlideMost = 80, kGlideSeconds = 2;
// The first step of a drag may be older than its frame. It is no faster than one that took so long.
constexpr float kFirstStep = 0.1f;
constexpr float kWheelEasing = 0.04f;  // seconds, in which two thirds of its zoom are done

Vec3 AtMost(Vec3 step, float length) {
  const float now = glm::length(step);
  return now > length ? step * (length / now) : step;
}

std::optional<Vec3> OnGround(const Ray& look, float height) {
  if (look.direction.y > -1e-5f) return {};
  return look.origin - look.direction * ((look.origin.y - height) / look.direction.y);
}

// From there to where the coast is in sight.
Vec3 BackToCoast(const CameraBoundaries& area, Vec3 point) {
  if (area.coast.empty()) return Vec3(0);
  const Vec2 at(point.x, point.z);
  bool isAshore = false;
  Vec2 nearest(1e9f), from = area.coast.back();
  for (const Vec2 to : area.coast) {
    const Vec2 side = to - from;
    if ((from.y > at.y) != (to.y > at.y) && at.x < from.x + side.x * (at.y - from.y) / side.y)
      isAshore = !isAshore;
    const Vec2 foot = from + side * std::clamp(glm::dot(at - from, side) / glm::dot(side, side), 0.f, 1.f);
    if (glm::distance(foot, at) < glm::distance(nearest, at)) nearest = foot;
    from = to;
  }
  const float away = glm::distance(nearest, at);
  if (isAshore || away <= area.offshore) return Vec3(0);
  const Vec2 back = (nearest - at) * (1 - area.offshore / away);
  return {back.x, 0, back.y};
}

}  // namespace

Bounds GetBoundsRecursive(const Object& object) {
  Bounds all{object.Position(), object.Position()};
  for (const Drawable* part : object.GetAllInChildren<Drawable>()) all = all.With(part->GetBounds());
  return all;
}

CameraBase::Pose CameraBase::Pose::Towards(const Pose& other, float part) const {
  return {glm::mix(center, other.center, part), glm::mix(pitch, other.pitch, part),
          yaw + std::remainder(other.yaw - yaw, 360.f) * part, glm::mix(distance, other.distance, part)};
}

void CameraBase::Init(Object& camera, const CameraBoundaries& area) {
  camera_ = &camera;
  area_ = area;
  groundHeight_ = spin_ = 0;
  pose_ = initial_ = ReadPose();
  allowYawRotation = allowPitchRotation = mayPan_ = true;
  translating_ = isCameraMoving_ = false;
  glideSpeed_ = Vec3(0);
  wheelWay_ = 0;
  ++move_;
  StopFollow();
  AnswerRequests();
}

CameraBase::Pose CameraBase::ReadPose() const {
  const Vec3 angles = ToEuler(camera_->Rotation()), from = camera_->Position();
  const float distance = from.y / std::sin(glm::radians(angles.x));
  return {from + camera_->Forward() * distance, angles.x, angles.y, distance};
}

// --- Requests ---

void CameraBase::AnswerRequests() {
  using namespace CameraEvents;
  requests_.End();
  frozenByButton_.End();
  requests_ += Subscribe<CameraEvents::OnRequestButtonAction>(
      [this](const auto& request) { OnRequestButtonAction(request); });
  requests_ += Subscribe<OnRequestObjectFocus>([this](const OnRequestObjectFocus& request) {
    if (isInCharge && request.object) FocusCameraOnGameObject(*request.object);
  });
  requests_ += Subscribe<OnRequestObjectFollow>([this](const OnRequestObjectFollow& request) {
    FollowGameObject(request.object, request.focusOnFollow);
  });
  requests_ += Subscribe<OnRequestGroundHeightChange>([this](const OnRequestGroundHeightChange& request) {
    SetGroundHeight(request.newHeight, request.seconds);
  });
}

void CameraBase::OnRequestButtonAction(const CameraEvents::OnRequestButtonAction& request) {
  if (request.action == CameraEvents::Action::DisableCameraMoves) {
    frozenByButton_.End();
    if (request.active) frozenByButton_ += disableMoves.Take();
  } else if (request.action == CameraEvents::Action::ResetCameraPositionRotation && isInCharge) {
    ResetCamera();
  }
}

// --- Gestures ---

void CameraBase::Update(float seconds) {
  gesture_ = Gesture::Read(gesture_);
  if (!camera_) return;
  if (!disableMoves && mayPan_ && gesture_.begins) StopMove();
  const bool isFree = !disableMoves && !isCameraMoving_;
  translating_ &= isFree && DragMap() == InputMap::Translate;
  if (!isFree) {
    glideSpeed_ = Vec3(0);
    wheelWay_ = 0;
    // A finger that is still down drags on from where it is then.
    gesture_.start = gesture_.to;
    return;
  }
  if (testCode == TestCode::NoWheel) gesture_.wheel = 0;
  if (testCode == TestCode::NoPinch) gesture_.zoom = 1;
  if (mayPan_ && DragMap() == InputMap::Translate && testCode != TestCode::NoPan)
    Pan(seconds);
  else
    Glide(seconds);
  Turn(seconds);
  if (yawMinMax)
    pose_.yaw = std::clamp(pose_.yaw - 360 * std::floor(pose_.yaw / 360), yawMinMax->x, yawMinMax->y);
  Follow();
  Zoom(gesture_.zoom, PinchesAbout());
  Wheel(seconds);
  // What lies beyond the bounds is only seen for a moment.
  pose_.center += WayInside(pose_) * std::min(seconds * (1 - area_.edgeElasticity) * 60, 1.f);
  if (lockedCenter) pose_.center = Inside(*lockedCenter);
  if (testCode != TestCode::NoPose) Apply();
}

void CameraBase::Zoom(float factor, std::optional<Vec2> about) {
  const float before = pose_.distance;
  // Also after a feature has led it beyond its limits.
  pose_.distance = std::clamp(before * factor, minMaxDistance_.x, minMaxDistance_.y);
  Vec3 kept(0);
  if (about && mayPan_ && Ground(*about, kept))
    pose_.center = Inside(glm::mix(kept, pose_.center, pose_.distance / before));
}

void CameraBase::Wheel(float seconds) {
  if (gesture_.wheel != 0) wheelAt_ = gesture_.wheelAt;
  // What it turns beyond a limit isn't made up for on the way back.
  const Vec2 room = glm::log(minMaxDistance_ / pose_.distance);
  wheelWay_ = std::clamp(wheelWay_ + gesture_.wheel, room.x, room.y);
  if (wheelWay_ == 0) return;
  const bool isNearlyThere = std::abs(wheelWay_) < 1e-3f;
  const float step = isNearlyThere ? wheelWay_ : wheelWay_ * (1 - std::exp(-seconds / kWheelEasing));
  wheelWay_ -= step;
  Zoom(std::exp(step), wheelAt_);
}

InputMap CameraBase::DragMap() const {
  using enum Gesture::Device;
  switch (gesture_.device) {
    case OneFinger:
      return oneFingerDrag;
    case TwoFingers:
      return twoFingerDrag;
    case MiddleButton:
      return middleClickDrag;
    case RightButton:
      return rightClickDrag;
    default:
      return InputMap::None;
  }
}

void CameraBase::Pan(float seconds) {
  const Vec3 before = std::exchange(glideSpeed_, Vec3(0));
  Vec3 from(0), to(0);
  // Small movements of a finger are none, until they add up.
  if (!Ground(translating_ ? gesture_.from : gesture_.start, from) || !Ground(gesture_.to, to)) return;
  const Vec3 step = AtMost(from - to, kMostSpeed * seconds);
  if (!translating_ && glm::dot(step, step) < kDeadZone) return;
  pose_.center = Inside(pose_.center + step);
  if (!translating_) hand_ = {};
  hand_.Move(step, translating_ ? seconds : std::max(seconds, kFirstStep));
  if (enableTranslationInertia) glideSpeed_ = AtMost(hand_.Speed(), kGlideMost);
  // A finger that was lifted has moved for a part of the frame only, and seems slower than it was.
  if (translating_ && gesture_.isOver && glm::length(before) > glm::length(glideSpeed_)) glideSpeed_ = before;
  translating_ = !gesture_.isOver;
  glided_ = 0;
}

// The view glides on as fast as the hand was: far after a quick drag, hardly at all after a slow one.
void CameraBase::Glide(float seconds) {
  const float duration = glm::length(glideSpeed_) / kGlideMost * kGlideSeconds;
  if (duration == 0) return;
  const auto wayLeft = [this] { return std::pow(1 - glided_, 3.f); };
  const float before = wayLeft();
  glided_ = std::min(glided_ + seconds / duration, 1.f);
  pose_.center = Inside(pose_.center + glideSpeed_ * (duration / 3) * (before - wayLeft()));
  if (glided_ == 1) glideSpeed_ = Vec3(0);
}

void CameraBase::Turn(float seconds) {
  const float before = pose_.yaw;
  const bool turns = DragMap() == InputMap::Rotate, dragTurns = turns && gesture_.drags;
  if (dragTurns) Rotate(gesture_.to - gesture_.from);
  if (allowYawRotation && (turns || gesture_.device == Gesture::Device::TwoFingers))
    pose_.yaw += gesture_.twist;
  if (turns) Tilt(gesture_.tilt);
  if (!enableRotationInertia) return;
  if (dragTurns || pose_.yaw != before) {
    spin_ = (pose_.yaw - before) / std::max(seconds, 1e-3f);
  } else {
    pose_.yaw += spin_ * seconds;
    spin_ *= std::pow(kSpinLeft, seconds);
  }
}

float CameraBase::GetRotationSensitivity() const {
  const Camera& camera = *camera_->Get<Camera>();
  return camera.orthographic ? kTurnSpeed : kTurnSpeed * camera.fieldOfView / 90;
}

void CameraBase::Rotate(Vec2 delta) {
  if (camera_ && allowYawRotation) pose_.yaw += delta.x * GetRotationSensitivity();
  Tilt(delta.y);
}

void CameraBase::Tilt(float pixels) {
  if (!camera_ || !allowPitchRotation || pixels == 0) return;
  pose_.pitch = std::clamp(pose_.pitch - pixels * GetRotationSensitivity(), pitchMinMax_.x, pitchMinMax_.y);
}

// From that pose to where it sees nothing beyond the bounds.
Vec3 CameraBase::WayInside(const Pose& pose) const {
  if (area_.mode != CameraBoundaries::Mode::CameraEdges) return Vec3(0);
  Eye eye = camera_->Get<Camera>()->GetEye();
  eye.position = pose.Position(), eye.rotation = pose.Rotation();
  const Vec2 window = Run::Get<Canvases>().Window();
  Vec3 way = BackToCoast(area_, pose.center);
  for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    const std::optional<Vec3> ground = OnGround(eye.Through(corner, window.x / window.y), groundHeight_);
    if (ground && (corner.y == 0 || pose.pitch > kSteep)) way += area_.ClampPointsXZ(*ground) - *ground;
  }
  return way;
}

Vec3 CameraBase::RestingPlace(Pose pose) const {
  constexpr int kSteps = 60;
  constexpr float kStep = 0.3f, kClose = 1e-4f;  // of the way; units
  for (int step = 0; step < kSteps; ++step) {
    const Vec3 way = WayInside(pose);
    if (glm::length(way) < kClose) break;
    pose.center += way * kStep;
  }
  return pose.center;
}

// --- Leading it ---

void CameraBase::SetPose(const Pose& pose) {
  pose_ = pose;
  pose_.distance = std::clamp(pose.distance, minMaxDistance_.x, minMaxDistance_.y);
  Apply();
}

void CameraBase::Follow() {
  if (!followed_) return;
  pose_.center = Inside(GetBoundsRecursive(*followed_).Center());
  if (fitsFollowed_) pose_.distance = DistanceFor(*followed_);
}

void CameraBase::SetGroundHeight(float height, float seconds) {
  const auto set = [this](const float& now) {
    pose_.center.y = groundHeight_ = now;
    Apply();
  };
  if (seconds <= 0) return set(height);
  Tween::Value<float>(camera_, groundHeight_, height, seconds, set, {.ease = Ease::OutCubic});
}

void CameraBase::Move(float seconds, std::function<void(float)> step, std::function<void()> onComplete) {
  // A later move takes the camera over, but whoever waits for this one is still told.
  const int move = ++move_;
  isCameraMoving_ = true;
  StopFollow();
  auto apply = [this, move, step = std::move(step), told = pose_](const float& t) mutable {
    if (move != move_) return;
    step(t);
    Apply();
    const float way = glm::distance(told.center, pose_.center) + std::abs(told.distance - pose_.distance);
    // In a lesson nothing takes taps but what it leads to, and that does on the way there, too.
    if (t == 1 || way < kPassingBy * pose_.distance || Run::Get<Situation>().IsInGuide()) return;
    told = pose_;
    Run::Get<Seen>().ChangeScene();
  };
  const auto end = [this, move, onComplete = std::move(onComplete)] {
    if (move == move_) isCameraMoving_ = false;
    if (onComplete) onComplete();
  };
  if (seconds <= 0) {
    apply(1);
    end();
  } else {
    Tween::Value<float>(camera_, 0, 1, seconds, apply, {.ease = Ease::InOutSine, .onComplete = end});
  }
}

void CameraBase::Focus(Ref<Object> target, Vec3 place, float distance, std::optional<float> seconds,
                       std::function<void()> onComplete) {
  // A place in the air is in the middle when the ground behind it is.
  const Vec3 ahead = pose_.Rotation() * Vec3(0, 0, 1);
  const float beyond = target ? 0 : (groundHeight_ - place.y) / ahead.y;
  place += ahead * beyond;
  place.y = groundHeight_;
  distance += beyond;
  const bool isThere = glm::distance(place, pose_.center) < 1e-5f && distance == pose_.distance;
  if (!camera_ || (isThere && !isCameraMoving_)) return;
  const auto step = [this, target, place, start = pose_, distance](float t) mutable {
    if (target) place = target->Position();
    pose_.center = Inside(glm::mix(start.center, place, t));
    pose_.distance = glm::mix(start.distance, distance, t);
  };
  const float way = glm::distance(place, pose_.center) + std::abs(distance - pose_.distance);
  const float far = std::min(way / pose_.distance, 1.f);
  Move(seconds.value_or(glm::mix(kNearSeconds, kFarSeconds, far)), step,
       [target, onComplete = std::move(onComplete)] {
         if (onComplete) onComplete();
         if (target) Publish(CameraEvents::OnFocusComplete{target});
       });
}

void CameraBase::ResetCameraWithAnimation() {
  Move(kResetSeconds, [this, start = pose_](float t) { pose_ = start.Towards(initial_, t); }, {});
}

// --- Geometry ---

Vec3 CameraBase::Inside(Vec3 point) const { return area_.ClampPointsXZ({point.x, groundHeight_, point.z}); }

bool CameraBase::Ground(Vec2 windowPoint, Vec3& point) const {
  if (!camera_) return false;
  const std::optional<Vec3> ground = OnGround(camera_->Get<Camera>()->RayThrough(windowPoint), groundHeight_);
  if (ground) point = *ground;
  return ground.has_value();
}

Mat4 CameraBase::GetMatrix() const {
  if (!camera_) return Mat4(0);
  const Eye eye = camera_->Get<Camera>()->GetEye();
  const Vec2 window = Run::Get<Canvases>().Window();
  const Eye atOrigin{.orthographic = eye.orthographic,
                     .fieldOfView = eye.fieldOfView,
                     .halfHeight = eye.halfHeight,
                     .nearest = eye.nearest,
                     .farthest = eye.farthest};
  return atOrigin.ToClip(window.x / window.y);
}

void CameraBase::Apply() {
  if (camera_ && isInCharge) ApplyToCamera();
}

void CameraBase::ApplyToCamera() {
  camera_->SetPosition(pose_.Position());
  camera_->SetRotation(pose_.Rotation());
}

}  // namespace game
