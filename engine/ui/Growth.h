// Lets something with a canvas of its own grow before the player's eyes, as a picture of it does. The thing
// itself has its place and size from the start. Text and icons are drawn for exactly the size in which they
// are seen (see SpriteCache): if they themselves grew, each step would take long.
#pragma once
#include "engine/ui/Portrait.h"

namespace engine {

class Growth final : public Component {
 public:
  // From that part of its size, out of a place in its parent.
  static void Begin(Object& thing, float from, Vec3 outOf, float seconds);
  // That of the object or of one around it, if it is seen in place of what lies there.
  static const Growth* Over(const Object& object);

  float part = 1;  // of the thing's size, as it is seen

  void LateUpdate() override { Look(); }
  void Paint(Painter& painter) const;

 private:
  bool Look();

  Portrait picture_;
  Vec2 about_{0};
  bool isLooking_ = false;
};

}  // namespace engine
