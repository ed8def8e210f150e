// Colours the Text or the Image of its object from top to bottom, in place of their own colour.
#pragma once
#include "engine/core/Fields.h"
#include "engine/render/Painter.h"
#include "engine/scene/Object.h"

namespace engine {

class Gradient final : public Component {
 public:
  Color gradientTop, gradientBottom;
  FIELDS(gradientTop, gradientBottom)

  // While it lives, what is painted has the object's gradient over that area, if the object has one.
  class Scope {
   public:
    Scope(const Object& object, Painter& painter, const Rect& area);

   private:
    std::optional<Painter::Scope> keep_;
  };
};

}  // namespace engine
