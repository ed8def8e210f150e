// Lets the player drag an object that is being placed, or tap where it shall go. Only there while that lasts.
// The object hangs in the hand where it was touched, and glides into its cells when the hand lets go. The
// cells that it would take follow from one to the next.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/scene/world/SeeThrough.h"

namespace game {

class Placing : public Component {
 public:
  void Awake() override;
  void LateUpdate() override;
  void OnDisable() override;
  // Puts it into its cells at once.
  void Settle();

  // The finger that is down holds the object, until it lifts; the camera stays meanwhile.
  void SetDragged(bool dragged);
  bool IsDragged() const { return dragged_; }

 private:
  // A finger takes hold of it there.
  void Grip(Vec2 point);
  // So near to the object that a finger which moves on from there means it: a tree is thin.
  bool IsBeside(Vec2 point) const;
  void Press();
  void Release();
  // Gives it the cells under which the hand holds it.
  void Follow();
  // Shows it in the hand, or on its way into its cells.
  void Carry();
  Vec3 Cell() const;    // the middle of the cell that it stands on
  Vec3 Middle() const;  // of all its cells
  Vec3 InHand() const;  // where the hand would have that cell

  bool dragged_ = false;
  bool wasDragged_ = false;  // in the frame before
  bool mayTap_ = false;      // a press on the island goes on; the one that began the placing doesn't count
  bool isBeside_ = false;    // the press has missed the object by a little: a tap there means that place
  float slack_ = 0;          // pixels that the finger goes before the camera follows it over an edge
  Vec2 pressedAt_{0};
  Vec3 grip_{0};    // from the ground under the press to the cell
  Vec3 seenAt_{0};  // the object's place on the ground
  Vec3 behind_{0};  // from where it belongs to there
  SeeThrough seeThrough_;
  Subscriptions subscriptions_, cameraHold_;
};

}  // namespace game
