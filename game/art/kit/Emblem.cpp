#include "game/art/kit/Emblem.h"

#include "game/art/Catalogue.h"

namespace game {

void BuildEmblem(MeshBuilder& m, std::string_view model, Vec3 middle, float size) {
  MeshBuilder alone(model, Detail::Full);
  Build(alone, model);
  const Bounds own = alone.Finish().Whole().GetBounds();
  const Vec3 extent = own.Size() / UnitsPerCell;
  const float scale = size / std::max({extent.x, extent.y, 0.01f});
  const Vec3 relief = Vec3(1, 1, 0.4f) * scale;
  auto place = m.Tilted(middle - own.Center() / UnitsPerCell * relief, Vec3(0), relief);
  Build(m, model);
}

}  // namespace game
