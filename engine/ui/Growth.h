// Lets something with a canvas of its own grow before the player's eyes, as a picture of it does. The thing
// itself has its place and size from the start. Text and icons are drawn for exactly the size in which they
// are seen (see SpriteCache): if they themselves grew, each step would take long.
#pragma once
#include "engine/animation/Ease.h"
#include "engine/ui/LastPicture.h"

namespace engine {

class Growth final : public Component {
 public:
  // From that part of its size, out of a place in its parent; with no seconds at all, it is just there. It
  // isn't seen before SetOff.
  static void Begin(Object& thing, float from, Vec3 outOf, float seconds);
  // There is a picture that holds all its contents. Making that may take long, so it sets off after that:
  // nothing stands still on its way.
  bool IsWhole() const;
  void SetOff();
  bool HasSetOff() const { return seconds_ < 0; }
  // That of the object or of one around it, if it is seen in place of what lies there.
  static const Growth* Over(const Object& object);

  // It comes in the place of another window, which is seen until SetOff. Then that one's frame goes on to its
  // place, with the title's board and the cross, and takes the old contents along, then the new ones. False
  // if one of them has no frame.
  bool TakePlace(LastPicture& last, float seconds);

  float part = 1;  // of the thing's own size; or of the way from the other one's place

  void LateUpdate() override;
  void Paint(Painter& painter) const;

 private:
  bool Look();

  Portrait picture_, former_;
  Vec2 outOf_{0};
  float from_ = 0, seconds_ = 0;
  int pictures_ = 0;  // taken of it while it waits
  bool isLooking_ = false;
};

}  // namespace engine
