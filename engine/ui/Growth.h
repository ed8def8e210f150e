// Lets something with a canvas of its own grow before the player's eyes, as a picture of it does. The thing
// itself has its place and size from the start. Text and icons are drawn for exactly the size in which they
// are seen (see SpriteCache): if they themselves grew, each step would take long.
#pragma once
#include "engine/animation/Ease.h"
#include "engine/ui/LastPicture.h"

namespace engine {

class Growth final : public Component {
 public:
  // From that part of its size, out of a place in its parent.
  static void Begin(Object& thing, float from, Vec3 outOf, float seconds);
  // That of the object or of one around it, if it is seen in place of what lies there.
  static const Growth* Over(const Object& object);

  // It comes in the place of another window. That one's frame goes on to its place, with the title's board
  // and the cross, and takes the old contents along until they have faded, then the new ones. What has no
  // frame fades over what grows.
  void TakePlace(LastPicture& last, float seconds);

  float part = 1;  // of the thing's own size; or of the way from the other one's place

  void LateUpdate() override { Look(); }
  void Paint(Painter& painter) const;

 private:
  void GoOn(float from, float seconds, Ease ease);
  bool Look();
  bool KeepsFrame() const { return picture_.HasFrame() && former_.HasFrame(); }

  Portrait picture_, former_;
  Vec2 outOf_{0};
  bool isLooking_ = false;
};

}  // namespace engine
