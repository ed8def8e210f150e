// Things that act on an object and everything below it.
#pragma once
#include "engine/ui/Visual.h"

namespace engine {

// Fades them, or lets touches pass through them.
class Group final : public Visual {
 public:
  float alpha = 1;
  bool takesTouches = true;
  FIELDS(alpha, takesTouches)

  Hit Test(Vec2 point) const override;
};

// Nobody sees it, as it has faded away or is part of something that has.
bool IsFaded(const Object& object);
// It is there, and part of nothing that lets touches pass: what fades away does so from the start.
bool TakesTouches(const Object& thing);

// Cuts off what reaches beyond the object's box.
class Mask final : public Visual {
 public:
  float radius = 0;
  FIELDS(radius)

  void Paint(Painter& painter) override;
  Hit Test(Vec2 point) const override;
};

// Catches every touch in its box: for the backs of dialogs and popups.
class Blocker final : public Visual {
 public:
  Hit Test(Vec2 point) const override;
};

}  // namespace engine
