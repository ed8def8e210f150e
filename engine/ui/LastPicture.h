// What is still seen of a UI object that has gone: a picture of how it looked, without any life of its own.
// So the object ends at once, with all that it does, and yet leaves the screen in a movement.
#pragma once
#include "engine/ui/Portrait.h"

namespace engine {

class LastPicture final : public Visual {
 public:
  // A new object in the place of `thing`, which it looks like from now on. Whoever takes it moves and
  // destroys it. Null when nothing of the thing can be seen.
  static Object* Take(Object& thing);

  Portrait picture;

  void Paint(Painter& painter) override { picture.Paint(painter); }
};

}  // namespace engine
