// Where a picture is seen from, and how wide.
#pragma once
#include "engine/core/Math.h"

namespace engine {

struct Ray {
  Vec3 origin, direction;  // the direction has length 1
};

struct Eye {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};  // unturned it looks along z
  bool orthographic = false;
  float fieldOfView = 60;  // from bottom to top, in degrees
  float halfHeight = 5;    // orthographic: half of what it sees from bottom to top, in units
  float nearest = 0.3f, farthest = 300;

  Vec3 Forward() const { return rotation * Vec3(0, 0, 1); }
  // From the world to -1 to 1 in x, y and depth; `aspect` is width by height.
  Mat4 ToClip(float aspect) const;

  // 0,0 is the lower left corner of the picture and 1,1 the upper right one; z is the distance along the
  // view, negative behind the eye.
  Vec3 ToPicture(Vec3 world, float aspect) const;
  Ray Through(Vec2 picture, float aspect) const;
  // How much of the picture's height something of that size covers at that place.
  float PartOfHeight(Vec3 place, float size) const;
  // The part of the picture that holds a box. All of it when some of the box is behind the eye.
  Rect AreaOf(const Bounds& box, float aspect) const;
};

}  // namespace engine
