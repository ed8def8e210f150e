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

  // It comes in the place of what is leaving, and shows that from now on. First the old contents go. Then the
  // frame, with title and cross, moves to its new place and size. The new contents come last.
  void TakePlace(LastPicture& last, float seconds);
  static constexpr float kEmpty = 0.3f, kPlaced = 0.6f;  // the parts of the time after which that is done

  float part = 1;  // of the thing's own size; or of the time in which it takes another one's place

  void LateUpdate() override { Look(); }
  void Paint(Painter& painter) const;

 private:
  // What was there before.
  struct Former {
    Portrait picture;
    Mat4 place;
  };
  void GoOn(float from, float seconds, Ease ease);
  bool Look();
  void PaintExchange(Painter& painter) const;

  Portrait picture_;
  std::vector<Former> formers_;
  std::vector<SkinPart> formerParts_;  // in the thing's own space
  Vec2 outOf_{0};
  bool isLooking_ = false;
};

}  // namespace engine
