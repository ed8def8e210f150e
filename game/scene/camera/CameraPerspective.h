// The camera over the island, and the ways in which features lead it to what the player shall see.
#pragma once
#include "game/scene/camera/CameraBase.h"

namespace game {

class Soil;

// How the camera is led somewhere.
struct CameraFocus {
  float distance = 38;
  std::optional<float> seconds;  // 0: at once; without, the longer the farther it is
  bool isFishing = false;        // the player can't drag it away until the next focus
  std::function<void()> onComplete;
};

class CameraPerspective : public CameraBase {
 public:
  static constexpr float kTargetDistance = 38;  // the usual one to look at something

  CameraPerspective() : CameraBase({22, 110}, {35, 75}) {}

  // Keeps its direction. Nothing happens, and nobody is told, when it looks there already.
  void FocusCameraOnGameObject(Vec3 center, CameraFocus focus = {});
  // Follows the object on the way.
  void FocusCameraOnGameObject(Object& target, CameraFocus focus);
  void FocusCameraOnGameObject(Object& target) override { FocusCameraOnGameObject(target, {}); }
  // From as far as now.
  void FocusCameraOnGameObjectNoDistance(Object& target);
  // For all that the player's own tap is about: nothing moves under the finger, unless that place can't be
  // seen or something on the screen lies over it. Who looks from nearer than that stays as near.
  void KeepInSight(Vec3 place, float farthest = kTargetDistance);
  // The same of a whole building, with room above it for what is said of it.
  void KeepInSight(const Object& building);
  // To a plot for which the strip of seeds or the basket comes up. All of its field that is to be worked like
  // it is in view then, if there is room. Who knows the game well keeps their distance, and who is being led
  // to that plot sees all of its field. The view rests again before a press on a seed or the basket counts.
  void FocusOnPlot(Object& plot);
  // So far away that a board of that size fits in.
  void FocusCameraOnCenterByArea(Object& board, float distance, float seconds, float size);
  // A part of the way, at once.
  void MoveCameraTo(Vec3 center, float distance, float part);
  // A thing is dragged to the edge of the screen: on by the ground between there and the finger.
  void MoveBoundCamera(Vec2 windowPoint);
  // Looks from there at the same point (aroundCenter), or turns where it stands.
  void RotaryCamera(float pitch, float yaw, bool aroundCenter);
  // Flies in from far away.
  void ResetCamera() override;

  // Until the next Init the player can neither turn nor tilt it.
  void SetIslandMode() { allowYawRotation = allowPitchRotation = false; }

 private:
  Ref<Object> ledTo_;  // on the latest way to a thing

  // Looks there unless all of these are in sight.
  void Show(Vec3 middle, const std::vector<Vec3>& ends, float farthest);
  // The nearest one that has all of the plot's field between the strip and the counters.
  Pose OverField(const Object& plot) const;
  // From that pose no further than it takes to have them there: the hand aims at what it has seen. As much of
  // them to either side when there is no room for all.
  Pose WithAllInView(Pose pose, const std::vector<const Soil*>& plots) const;
};

}  // namespace game
