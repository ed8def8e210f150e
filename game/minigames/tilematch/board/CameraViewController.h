// Lets a drag move the camera along a board that is deeper than the window, and lets it glide to a stop. It
// does nothing while there is no room, and keeps still from CameraEvent CanNotMoveCamera to CanMoveCamera.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/stage/Camera.h"
#include "game/minigames/tilematch/events/MatchEvents.h"

namespace game::AnimalMatch {

// A way for a camera to go, and back.
struct MovementCameraInfo {
  float backTime = 0, targetOrthographicSize = 0, waitTime = 0;
  Ref<Object> target;
  Vec3 pos{0}, backPos{0};
  std::function<void()> task;
};

class CameraViewController : public Component {
 public:
  enum class MoveMode { cam, obj };  // obj: its own object moves the other way, below a camera that stays
  Ref<Camera> camera;
  float minZ = 0, maxZ = 0;
  MoveMode moveMode = MoveMode::cam;

  void OnEnable() override;
  void OnDisable() override { subscription_.End(); }
  void Update() override;
  // To the far end: at once, or as a slow flight.
  void Init(bool atOnce);
  float Speed() const { return speed_; }  // along z, a second

 private:
  Object* Moved() const { return moveMode == MoveMode::cam ? camera->object : object; }
  void Move(float distance);
  std::optional<float> finger_;  // how high it was in the last frame
  float began_ = 0;              // how high it came down
  bool drags_ = false;
  float speed_ = 0;
  bool isCameraMove_ = false;  // somebody else moves it
  Subscription subscription_;
};

}  // namespace game::AnimalMatch
