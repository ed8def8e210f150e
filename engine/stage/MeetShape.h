// What a ray meets of the things that are seen.
#pragma once
#include "engine/render/Eye.h"

namespace engine {

class Object;

// How far along the ray the object or one of those below it is met, by its shape. Negative when it is missed.
float MeetShape(const Object& seen, const Ray& ray);
// Whether the ray passes within a line drawn round all of that, or so many units beside it. Between the posts
// of a gate it does.
bool MeetsOutline(const Object& seen, const Ray& ray, float beside);

}  // namespace engine
