// The base of everything that a canvas paints or that changes how it paints: pictures, texts, masks, groups.
#pragma once
#include "engine/core/Phrase.h"
#include "engine/ui/Box.h"

namespace engine {

class Painter;

class Visual : public Component {
 public:
  enum class Hit {
    Through,  // what lies below may have it
    Caught,
    Missed  // neither it nor its children can be touched at this point
  };

  // In local coordinates, under the children. What it changes of the painter's state holds for the children
  // too.
  virtual void Paint(Painter& painter) {}
  // The point is in local coordinates and not always inside the box.
  virtual Hit Test(Vec2 point) const { return Hit::Through; }

  Box& GetBox() const { return *Box::Of(object); }
};

}  // namespace engine
