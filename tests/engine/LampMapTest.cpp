/*
 * Looks at the ground from many distances and places and checks that all four corners of the
 * window fall within the area that the lamp map covers.
 */
#include "engine/render/LampMap.h"

#include <gtest/gtest.h>

#include "engine/render/Eye.h"

namespace engine {
namespace {

// Otherwise lamps in the corners of the window would be dark.
TEST(LampMapTest, CoversWhatIsSeen) {
  Eye eye{.rotation = glm::angleAxis(glm::radians(-35.f), Vec3(0, 1, 0)) *
                      glm::angleAxis(glm::radians(41.f), Vec3(1, 0, 0)),
          .fieldOfView = 27};
  for (float distance = 15; distance < 180; distance += 7) {
    for (float x = 0; x < 40; x += 4) {
      // Stepping back along the view direction keeps (x, 0, 0) in the middle of the picture.
      eye.position = Vec3(x, 0, 0) - eye.Forward() * distance;
      const Vec4 area = LampMap::AreaRound({x, 0, 0}, distance);
      for (const Vec2 corner : {Vec2(0), Vec2(1, 0), Vec2(0, 1), Vec2(1)}) {
        const Ray ray = eye.Through(corner, 16 / 9.f);
        // Follows the ray to the ground at y = 0. From a height of 10 with a direction of -0.5 in
        // y, it goes 20 lengths along.
        const Vec3 place = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
        const Vec2 onMap = (Vec2(place.x, place.z) - Vec2(area)) * Vec2(area.z, area.w);
        // Clamping changes nothing only if both coordinates lie between 0 and 1.
        ASSERT_EQ(onMap, glm::clamp(onMap, 0.f, 1.f)) << "from " << distance << " units, at " << x;
      }
    }
  }
}

}  // namespace
}  // namespace engine
