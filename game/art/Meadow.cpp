/*
 * Scatters plants and pebbles cell by cell. Each cell throws its own dice, seeded with its
 * coordinates, so its growth doesn't hang on where the area begins or what its neighbours drew.
 */
#include "game/art/Meadow.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/core/Run.h"
#include "game/art/Dice.h"
#include "game/art/MeshBuilder.h"
#include "game/art/ModelLibrary.h"

namespace game {

void SowMeadow(RenderWorld& world, const Rect& area, const std::function<float(Vec2)>& room) {
  ModelLibrary& models = Run::Get<ModelLibrary>();
  auto put = [&](std::string_view name, int variant, Vec2 place, Dice& dice, float size) {
    const Vec3 at(place.x * UnitsPerCell, 0, place.y * UnitsPerCell);
    Mat4 transform = glm::translate(Mat4(1), at);
    // Applied to the model in reverse: scaled, then turned about its own foot, then moved.
    transform = glm::rotate(transform, dice.Between(0, 6.283f), {0, 1, 0});
    models.Get(name, variant).AddTo(world, glm::scale(transform, Vec3(size)), {.castsShadow = false});
  };
  for (int x = int(area.x); x < int(area.Right()); x++) {
    for (int z = int(area.y); z < int(area.Top()); z++) {
      Dice dice(fmt::format("{} {}", x, z));
      const Vec2 cell(float(x) + 0.5f, float(z) + 0.5f);
      // Wide patches: lush ones, and calm ones where nothing grows.
      const float lush = glm::simplex(cell * 0.11f), color = glm::simplex(cell * 0.16f + 40.f);
      for (int i = 0; i < 3; i++) {
        const Vec2 place = cell + Vec2(dice.Around(0.5f), dice.Around(0.5f));
        const float free = room(place);
        // With `lush` at 0.6 the chance is 0.55; from -0.5 down it is zero, which leaves the calm
        // patches bare. Dice are thrown only where there is room, so a change in `room` also
        // alters later throws in that cell.
        if (free > 0.1f && dice.Chance(0.25f + 0.5f * lush))
          put("grass", dice.Below(4), place, dice, dice.Between(0.8f, 1.3f));
        if (free > 0 && free < 0.22f && dice.Chance(0.3f)) put("pebbles", dice.Below(4), place, dice, 1);
      }
      // At most one bunch, in the cell's middle and well away from edges.
      if (lush > 0.25f && room(cell) > 0.45f && dice.Chance(0.3f))
        put(color > 0.35f    ? "lilac_flowers"
            : color < -0.35f ? "pink_flowers"
                             : "flowers",
            dice.Below(3), cell, dice, 1);
    }
  }
}

}  // namespace game
