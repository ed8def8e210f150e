// The figure in which the player walks over their island, and the camera that follows it.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/Signal.h"
#include "game/scene/walk/WalkGround.h"
#include "game/scene/world/SeeThrough.h"

namespace game {

// A finger has moved the view by so many pixels. Published on the event bus.
struct CamMovePosData {
  Vec2 pos{0};
};

class ThirdPersonNpcMoveController : public Component {
 public:
  WalkGround ground;
  float viewYaw = 0;  // degrees: where "forward" is

  // To the right and forward, each from -1 to 1.
  void SetInputHorizontalVertical(Vec2 input) { input_ = input; }
  // From the ground.
  void Jump();

  void OnEnable() override { rise_ = 0; }
  void Update() override;

 private:
  void Walk(Vec3 step, Vec3& place) const;

  Vec2 input_{0};
  float rise_ = 0;  // units a second
  bool isOnGround_ = true;
};

// Circles round the figure as the player drags. What stands between them is seen through.
class CamController : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  // Nothing is in the way between the camera and a figure that stands there.
  bool HasOpenView(Vec3 place) const;
  // Turns to where the least stands before the ground round a figure there: not without need, nor farther
  // than it must.
  void FindView(Vec3 place);

 private:
  int InTheWay(Vec3 place) const;  // of so many places round the figure
  Quat Turn() const;

  float yaw_ = 0, pitch_ = 0;
  float usualFieldOfView_ = 0;
  SeeThrough seeThrough_;
  Subscriptions subscriptions_;
};

class ThirdPersonNpcController : public Component {
 public:
  // Drops the figure onto open ground near the middle of the view, and takes the camera along.
  void OpenCam();
  void CloseCam();

  ThirdPersonNpcMoveController& Move() const { return *object->Get<ThirdPersonNpcMoveController>(); }

  void Awake() override;

 private:
  Tween landing_;
};

}  // namespace game
