#include "game/scene/camera/CameraPerspective.h"

#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Canvas.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"

namespace game {

void CameraPerspective::FocusCameraOnGameObject(Vec3 center, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  Focus(nullptr, center, focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObject(Object& target, CameraFocus focus) {
  mayPan_ = !focus.isFishing;
  Focus(&target, target.Position(), focus.distance, focus.seconds, std::move(focus.onComplete));
}

void CameraPerspective::FocusCameraOnGameObjectNoDistance(Object& target) {
  FocusCameraOnGameObject(target, {.distance = pose_.distance});
}

void CameraPerspective::FocusOnPlot(Object& plot) {
  const bool keepsDistance =
      GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::PlantFocusCamera);
  const float distance = keepsDistance ? pose_.distance : kTargetDistance;
  if (pose_.distance > distance || !IsInFullView(plot)) FocusCameraOnGameObject(plot, {.distance = distance});
}

void CameraPerspective::RestOver(const Object& plot) {
  if (GetCameraMove() && IsInFullView(plot)) StopMove();
}

// Also when the strip of seeds has come up.
bool CameraPerspective::IsInFullView(const Object& plot) const {
  constexpr float kStrip = 320, kBars = 100, kColumns = 110;  // of a screen that is 1080 high
  const Vec2 window = Run::Get<Canvases>().Window();
  const float scale = window.y / 1080;
  const Rect free{kColumns * scale, kStrip * scale, window.x - 2 * kColumns * scale,
                  window.y - (kStrip + kBars) * scale};
  const Bounds bounds = GetBoundsRecursive(plot);
  for (const Vec3 corner : {bounds.min, Vec3(bounds.max.x, bounds.min.y, bounds.min.z),
                            Vec3(bounds.min.x, bounds.min.y, bounds.max.z), bounds.max}) {
    const Vec3 seen = camera_->Get<Camera>()->ToWindow(corner);
    if (seen.z <= 0 || !free.Contains(Vec2(seen))) return false;
  }
  return true;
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
