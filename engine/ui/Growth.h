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

  // It has come in the place of another thing, and grows out of what is still seen of that. The other's frame
  // becomes its own, while its contents are uncovered over the old ones: no place shows both, or neither.
  // They come from the right, or from the left if the thing lay below the other, and so was there before.
  void Replace(LastPicture& last, float seconds);
  // Begins anew after a pause, and isn't seen before.
  void Pause(float pause, float seconds);

  float part = 1;  // of the way from there to the thing's own size

  void LateUpdate() override { Look(); }
  void Paint(Painter& painter) const;

 private:
  void GrowOutOf(float from, const Rect& frame, float seconds);
  bool Look();

  Portrait picture_;
  std::optional<Portrait> last_;  // of the other thing
  float lastAlpha_ = 1;
  bool isBack_ = false, isPausing_ = false;
  Rect from_;
  bool isLooking_ = false;
};

}  // namespace engine
