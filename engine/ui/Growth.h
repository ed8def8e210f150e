// Lets something with a canvas of its own grow before the player's eyes, as a picture of it does. The thing
// itself has its place and size from the start. Text and icons are drawn for exactly the size in which they
// are seen (see SpriteCache): if they themselves grew, each step would take long.
#pragma once
#include "engine/ui/LastPicture.h"

namespace engine {

class Growth final : public Component {
 public:
  // From that part of its size, out of a place in its parent.
  static void Begin(Object& thing, float from, Vec3 outOf, float seconds);
  // That of the object or of one around it, if it is seen in place of what lies there.
  static const Growth* Over(const Object& object);

  // It has come in the place of another thing, which fades meanwhile. First its frame is empty, and goes from
  // the other's place and size to its own. Then its contents fade in. What has no frame that holds all of it
  // comes from there as a whole.
  void TakePlace(const LastPicture& last, float seconds);
  static constexpr float kEmpty = 0.4f;  // for that part of the time

  float part = 1;  // of the way from there to the thing's own size

  void LateUpdate() override { Look(); }
  void Paint(Painter& painter) const;

 private:
  void GrowOutOf(float from, const Rect& frame, float seconds);
  bool Look();

  Portrait picture_;
  bool isEmptyFirst_ = false;  // then the picture shows the contents alone
  Rect from_;
  bool isLooking_ = false;
};

}  // namespace engine
