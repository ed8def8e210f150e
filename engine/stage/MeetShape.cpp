#include "engine/stage/MeetShape.h"

#include "engine/stage/Drawable.h"

namespace engine {

float MeetShape(const Object& seen, const Ray& ray) {
  float nearest = -1;
  seen.ForEach<Drawable>([&](const Drawable* part) {
    const float distance = part->DistanceAlong(ray);
    if (distance >= 0 && (nearest < 0 || distance < nearest)) nearest = distance;
    return true;
  });
  return nearest;
}

}  // namespace engine
