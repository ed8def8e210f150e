/*
 * Shades what is painted during a Scope's life; a missing or disabled Gradient leaves keep_ empty
 * and the painter as it was.
 */
#include "engine/ui/Gradient.h"

#include "engine/ui/View.h"

namespace engine {

WIDGET(Gradient)

Gradient::Scope::Scope(const Object& object, Painter& painter, const Rect& area) {
  const Gradient* gradient = object.GetExact<Gradient>();
  if (!gradient || !gradient->Enabled()) return;
  keep_.emplace(painter);
  painter.Shade(area, {gradient->gradientTop, gradient->gradientBottom});
}

}  // namespace engine
