#include "game/art/land/Trails.h"

#include <bit>

#include <glm/gtc/noise.hpp>

#include "engine/core/Run.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Meadow.h"

namespace game {
namespace {

constexpr float kWidth = 1.85f, kWinding = 0.3f;  // units
constexpr size_t kPerFrame = 20;                  // cells: a whole village's would hold up the picture
constexpr Vec2 kSides[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

// From cells to units, a little off the straight line.
Vec2 Wound(Vec2 place) {
  return place * UnitsPerCell +
         Vec2(glm::simplex(place * 0.17f), glm::simplex(place * 0.17f + 9.f)) * kWinding;
}

// A trail that ends goes on through its last cell: to the door, the pier or the plot that it leads to.
int Passed(int sides) {
  return std::popcount(unsigned(sides)) == 1 ? sides | (sides << 2 | sides >> 2) & 15 : sides;
}

}  // namespace

void Trail::OnEnable() {
  const Vec3 place = glm::floor(object->Position() / UnitsPerCell);
  cell_ = {int(place.x), int(place.z)};
  Trails& all = Run::Get<Trails>();
  all.trails_.emplace(cell_, this);
  all.changed_.insert(cell_);
}

void Trail::OnDisable() {
  Trails* all = Run::Find<Trails>();
  if (!all) return;
  auto own = all->trails_.lower_bound(cell_);
  while (own->second != this) ++own;
  all->trails_.erase(own);
  all->changed_.insert(cell_);
}

void Trails::Forget() {
  for (const auto& [cell, trail] : trails_) changed_.insert(cell);
}

void Trails::Tread(Terrain& ground) {
  // A trail shows up to a cell beyond its own. So that much is wiped, and what reached into it comes back.
  const auto around = [](Cell cell, float cells) {
    return Rect{float(cell.first) - cells, float(cell.second) - cells, 2 * cells + 1, 2 * cells + 1};
  };
  std::set<Cell> now, again;
  while (!changed_.empty() && now.size() < kPerFrame) now.insert(changed_.extract(changed_.begin()));
  for (const Cell& cell : now) {
    const Rect wiped = around(cell, 1);
    ground.Clear(Terrain::Path, {wiped.x * UnitsPerCell, wiped.y * UnitsPerCell, wiped.width * UnitsPerCell,
                                 wiped.height * UnitsPerCell});
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z) again.insert({cell.first + x, cell.second + z});
  }
  for (const Cell& cell : again) {
    const Vec2 middle = Vec2(cell.first, cell.second) + 0.5f;
    for (auto [next, end] = trails_.equal_range(cell); next != end; ++next) {
      ground.Paint(Terrain::Path, Terrain::Band({Wound(middle), Wound(middle)}, kWidth));
      for (int side = 0; side < 4; ++side) {
        if (Passed(next->second->sides_) >> side & 1)
          ground.Paint(Terrain::Path,
                       Terrain::Band({Wound(middle), Wound(middle + kSides[side] * 0.5f)}, kWidth));
      }
    }
  }
  for (const Cell& cell : now) Run::Get<Meadow>().Regrow(around(cell, 1));
}

}  // namespace game
