// Lets the player drag an object that is being placed, or tap where it shall go. Only there while that lasts.
// The object goes from cell to cell; its body follows the hand smoothly, and glides into the cell.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/scene/world/SeeThrough.h"

namespace game {

class Placing : public Component {
 public:
  void Awake() override;
  void Start() override;
  void LateUpdate() override;
  void OnDisable() override;

  // The finger that is down holds the object, until it lifts; the camera stays meanwhile.
  void SetDragged(bool dragged);
  bool IsDragged() const { return dragged_; }

 private:
  // A finger takes hold of it there.
  void Grip(Vec2 point);
  void Press();
  void Release();
  void Follow();
  // The body's way to where it belongs.
  void Carry();
  Vec3 InHand() const;
  void Tint();

  bool dragged_ = false;
  bool mayTap_ = false;  // a press on the island goes on; the one that began the placing doesn't count
  float slack_ = 0;      // pixels that the finger goes before the object follows it
  Vec2 pressedAt_{0};
  Vec3 lastFloor_{0};  // the last place that it followed to
  Vec3 grip_{0};       // from the ground under the press to the object
  Ref<Object> body_;   // null where there is no model
  Vec3 bodyRests_{0};  // its place below the object
  Vec3 seenAt_{0};     // its place on the ground
  SeeThrough seeThrough_;
  Subscriptions subscriptions_, cameraHold_;
};

}  // namespace game
