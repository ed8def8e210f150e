// Paths of trodden earth. They aren't laid on the grass as other roads are, but worn into it: they wind a
// little, their edges are soft, and pebbles gather along them.
#pragma once
#include <map>
#include <set>

#include "engine/render/Terrain.h"
#include "engine/scene/Object.h"

namespace game {

// Wears the cell that its object stands on, for as long as it is enabled.
class Trail : public engine::Component {
 public:
  // Towards which sides it leads on. Bits: 1 is +z, 2 +x, 4 -z, 8 -x.
  explicit Trail(int sides) : sides_(sides) {}
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Trails;
  int sides_;
  std::pair<int, int> cell_;
};

// All of them.
class Trails {
 public:
  // To be called in each frame: brings the ground, and what grows on it, up to date with the trails that have
  // come and gone.
  void Tread(engine::Terrain& ground);
  // The ground is a new one, and has none of them yet.
  void Forget();

 private:
  friend class Trail;
  using Cell = std::pair<int, int>;  // x and z, counted from the middle of the world
  void TreadSome(engine::Terrain& ground);
  std::multimap<Cell, const Trail*> trails_;
  std::set<Cell> changed_;
};

}  // namespace game
