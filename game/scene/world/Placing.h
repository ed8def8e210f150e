// Lets the player drag an object that is being placed, or tap where it shall go. Only there while that lasts.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/scene/world/SeeThrough.h"

namespace game {

class Placing : public Component {
 public:
  void Awake() override;
  void Start() override { Tint(); }
  void LateUpdate() override;
  void OnDisable() override;

  // The finger that is down holds the object, until it lifts; the camera stays meanwhile.
  void SetDragged(bool dragged);
  bool IsDragged() const { return dragged_; }

 private:
  void Press();
  void Release();
  void Follow();
  void Tint();

  bool dragged_ = false;
  bool mayTap_ = false;  // a press on the island goes on; the one that began the placing doesn't count
  float slack_ = 0;      // pixels that the finger goes before the object follows it
  Vec2 pressedAt_{0};
  Vec3 lastFloor_{0};  // the last place that it followed to
  SeeThrough seeThrough_;
  Subscriptions subscriptions_, cameraHold_;
};

}  // namespace game
