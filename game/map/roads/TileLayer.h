// The tiles of one kind on the home island, and their objects in the scene.
#pragma once
#include <optional>
#include <unordered_map>

#include <glm/gtx/hash.hpp>

#include "engine/core/Math.h"
#include "engine/scene/Object.h"
#include "game/rules/Tile.h"

namespace game {

class TileLayer {
 public:
  using Map = std::unordered_map<IVec3, Tile>;
  const Map& Tiles() const { return tiles_; }
  const Tile* Get(IVec3 cell) const;
  void Set(IVec3 cell, std::optional<Tile> tile);
  // In place of all that there were. None is shown yet.
  void Assign(Map tiles);

  // Lets the cell look as if that tile lay there: the layer's own one, or what an editor plans.
  void Show(IVec3 cell, std::optional<Tile> tile, Color tint = {1, 1, 1, 1});
  void ForgetObjects() { objects_.clear(); }
  // Null for a type without a model.
  static Object* Make(IVec3 cell, Tile tile, Object* parent);

 private:
  Map tiles_;
  std::unordered_map<IVec3, Ref<Object>> objects_;
};

}  // namespace game
