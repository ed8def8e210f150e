#include "game/scene/camera/CameraPerspective.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/GridUtil.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kStrip = 350, kBars = 100, kColumns = 110;  // of a screen that is 1080 high

constexpr float kHalf = GridUtil::kCellSize / 2;
constexpr Vec3 kCorners[] = {{kHalf, 0, kHalf}, {kHalf, 0, -kHalf}, {-kHalf, 0, kHalf}, {-kHalf, 0, -kHalf}};

// The least way on the screen that brings all of the plot between the bars, also when the strip of seeds has
// come up.
Vec2 WayIntoView(const Camera& camera, const Object& plot) {
  const Vec2 window = Run::Get<Canvases>().Window();
  const float scale = window.y / 1080;
  const Vec2 lowest = scale * Vec2(kColumns, kStrip), highest = window - scale * Vec2(kColumns, kBars);
  const Bounds bounds = GetBoundsRecursive(plot);
  Vec2 low(INFINITY), high(-INFINITY);
  for (const Vec3 corner : {bounds.min, Vec3(bounds.max.x, bounds.min.y, bounds.min.z),
                            Vec3(bounds.min.x, bounds.min.y, bounds.max.z), bounds.max}) {
    const Vec2 seen(camera.ToWindow(corner));
    low = glm::min(low, seen), high = glm::max(high, seen);
  }
  return glm::max(lowest - low, 0.f) + glm::min(highest - high, 0.f);
}

// The plots that join that one, and it too.
std::vector<const Soil*> FieldOf(const Object& plot) {
  constexpr float kJoins = GridUtil::kCellSize * 1.5f;
  std::vector<const Soil*> field{plot.Get<Soil>()};
  for (size_t known = 0; known < field.size(); ++known)
    for (const Soil* soil : Soil::GetSoils())
      if (glm::distance(soil->object->Position(), field[known]->object->Position()) < kJoins &&
          std::ranges::find(field, soil) == field.end())
        field.push_back(soil);
  return field;
}

}  // namespace

void CameraPerspective::FocusCameraOnGameObject(Vec3 center, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  ledTo_ = nullptr;
  Focus(nullptr, center, focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObject(Object& target, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  ledTo_ = &target;
  Focus(&target, target.Position(), focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObjectNoDistance(Object& target) {
  FocusCameraOnGameObject(target, {.distance = pose_.distance});
}

void CameraPerspective::KeepInSight(Vec3 place, float farthest) {
  auto& room = Run::Get<BubbleRoom>();
  room.Update();  // the tap may have brought buttons
  if (room.Shows(place)) return;
  // The ground behind a place in the air is further away, and that is what the pose tells of.
  const float beyond = (pose_.center.y - place.y) / (pose_.Rotation() * Vec3(0, 0, 1)).y;
  FocusCameraOnGameObject(place, {.distance = std::min(pose_.distance - beyond, farthest)});
}

void CameraPerspective::KeepInSight(const Object& building) {
  constexpr float kWords = 1.2f;  // units
  const Vec3 foot = building.Position();
  KeepInSight(foot);
  KeepInSight({foot.x, GetBoundsRecursive(building).max.y + kWords, foot.z});
}

void CameraPerspective::FocusOnPlot(Object& plot) {
  const bool isLed = ledTo_ == &plot && (GetCameraMove() || pose_.center == plot.Position());
  const bool keepsDistance =
      !isLed && GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::PlantFocusCamera);
  const float distance = keepsDistance ? pose_.distance : kTargetDistance;
  Pose goal = pose_;
  if (isLed) {
    goal = OverField(plot);
  } else if (pose_.distance > distance) {
    goal.center = plot.Position(), goal.distance = distance;
  } else if (!IsInFullView(plot)) {
    // No further than it takes: the hand aims at what it has seen.
    const Camera& camera = *camera_->Get<Camera>();
    const Vec3 seen = camera.ToWindow(plot.Position());
    Vec3 from(0), to(0);
    const bool isNear =
        seen.z > 0 && Ground(Vec2(seen), from) && Ground(Vec2(seen) + WayIntoView(camera, plot), to);
    goal.center = isNear ? goal.center + from - to : plot.Position();
  }
  if (!isLed) goal = AboveStrip(goal, plot);
  goal.center = RestingPlace(goal);  // else it would go too far, and come back
  if (goal.center == pose_.center && goal.distance == pose_.distance) return StopMove();
  FocusCameraOnGameObject(goal.center, {.distance = goal.distance});
}

CameraBase::Pose CameraPerspective::OverField(const Object& plot) const {
  constexpr float kFarthest = 70, kStep = 1;
  const std::vector<const Soil*> field = FieldOf(plot);
  const Vec2 window = Run::Get<Canvases>().Window(), edge = Vec2(kColumns, kStrip) / 1080.f;
  const float aspect = window.x / window.y;
  const Rect room{edge.x / aspect, edge.y, 1 - 2 * edge.x / aspect, 1 - edge.y - kBars / 1080};
  Eye eye = camera_->Get<Camera>()->GetEye();
  const auto ground = [&](Vec2 seen) {
    const Ray look = eye.Through(seen, aspect);
    return look.origin - look.direction * ((look.origin.y - plot.Position().y) / look.direction.y);
  };
  Pose pose = pose_;
  pose.center = plot.Position(), pose.distance = kTargetDistance;
  for (;; pose.distance += kStep) {
    eye.position = pose.Position(), eye.rotation = pose.Rotation();
    Vec2 low(INFINITY), high(-INFINITY);
    for (const Soil* soil : field)
      for (const Vec3 side : kCorners) {
        const Vec2 seen(eye.ToPicture(soil->object->Position() + side, aspect));
        low = glm::min(low, seen), high = glm::max(high, seen);
      }
    pose.center += ground((low + high) / 2.f) - ground(room.Center());
    const Vec2 size = high - low;
    if ((size.x <= room.width && size.y <= room.height) || pose.distance >= kFarthest) return pose;
  }
}

CameraBase::Pose CameraPerspective::AboveStrip(Pose pose, const Object& plot) const {
  constexpr float kWidth = 1000;  // of the strip, as above
  constexpr float kStep = 0.25f;  // units
  std::vector<Vec3> corners;
  for (const Soil* soil : FieldOf(plot)) {
    if (bool(soil->plant) != bool(plot.Get<Soil>()->plant)) continue;  // that is other work
    for (const Vec3 side : kCorners) corners.push_back(soil->object->Position() + side);
  }
  const Vec2 window = Run::Get<Canvases>().Window();
  const float aspect = window.x / window.y, half = kWidth / 1080 / aspect / 2;
  Eye eye = camera_->Get<Camera>()->GetEye();
  const auto isHidden = [&](Vec3 corner) {
    const Vec3 seen = eye.ToPicture(corner, aspect);
    return seen.y < kStrip / 1080 && std::abs(seen.x - 0.5f) < half;
  };
  const Vec3 ahead = FromEuler({0, pose.yaw, 0}) * Vec3(0, 0, 1);
  for (;; pose.center -= ahead * kStep) {
    eye.position = pose.Position(), eye.rotation = pose.Rotation();
    const bool isHighest = eye.ToPicture(plot.Position(), aspect).y > 1 - 2 * kBars / 1080;
    if (isHighest || std::ranges::none_of(corners, isHidden)) return pose;
  }
}

bool CameraPerspective::IsInFullView(const Object& plot) const {
  const Camera& camera = *camera_->Get<Camera>();
  return camera.ToWindow(plot.Position()).z > 0 && WayIntoView(camera, plot) == Vec2(0);
}

void CameraPerspective::FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size) {
  constexpr float kBoard = 12;
  Focus(&board, board.Position(), distance * size / kBoard, seconds, {});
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
  pose_.center = Inside(pose_.center + edge - finger);
  Apply();
}

void CameraPerspective::RotaryCamera(float pitch, float yaw, bool aroundCenter) {
  const Vec3 from = pose_.Position();
  pose_.pitch = pitch;
  pose_.yaw = yaw;
  if (!aroundCenter) {
    pose_.distance = (from.y - pose_.center.y) / std::sin(glm::radians(pitch));
    pose_.center = from - (pose_.Position() - pose_.center);
  }
  Apply();
}

void CameraPerspective::ResetCamera() {
  pose_ = initial_;
  pose_.distance += 1000;
  ResetCameraWithAnimation();
}

}  // namespace game
