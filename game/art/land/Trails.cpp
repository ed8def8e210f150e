#include "game/art/land/Trails.h"

#include <glm/gtc/noise.hpp>

#include "engine/core/HiddenWork.h"
#include "engine/core/Run.h"
#include "game/art/kit/MeshBuilder.h"
#include "game/art/land/Meadow.h"
#include "game/rules/IslandPlaces.h"

namespace game {
namespace {

constexpr float kWidth = 1.85f, kWinding = 0.3f;  // units
constexpr size_t kAtOnce = 20;                    // cells: a whole village's would hold up the picture
constexpr int kBeyond = 2;                        // cells: so far a trail shows beyond its own
constexpr Vec2 kSides[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

// From cells to units, a little off the straight line.
Vec2 Wound(Vec2 place) {
  return place * UnitsPerCell +
         Vec2(glm::simplex(place * 0.17f), glm::simplex(place * 0.17f + 9.f)) * kWinding;
}

// How many cells it goes on from the middle of its own towards that side. A trail that ends there leads to
// the beach, if that is near, or else through its cell to a door, a pier or a plot.
float LengthOf(int sides, int side, Vec2 middle, const Terrain& ground) {
  if (sides >> side & 1) return 0.5f;
  if (sides != 1 << (side + 2) % 4) return 0;
  for (int cells = 1; cells <= kBeyond; ++cells)
    if (ground.Depth(Terrain::Land, Wound(middle + kSides[side] * float(cells))) < places::kBeach)
      return float(cells);
  return 0.5f;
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
  if (changed_.empty()) return;
  Run::Get<HiddenWork>().DoPart([&] {
    TreadSome(ground);
    return !changed_.empty();
  });
}

void Trails::TreadSome(Terrain& ground) {
  // As much is wiped as a trail may show, and what reached into it comes back.
  const auto around = [](Cell cell, float cells) {
    return Rect{float(cell.first) - cells, float(cell.second) - cells, 2 * cells + 1, 2 * cells + 1};
  };
  std::set<Cell> now, again;
  while (!changed_.empty() && now.size() < kAtOnce) now.insert(changed_.extract(changed_.begin()));
  for (const Cell& cell : now) {
    const Rect wiped = around(cell, kBeyond);
    ground.Clear(Terrain::Path, {wiped.x * UnitsPerCell, wiped.y * UnitsPerCell, wiped.width * UnitsPerCell,
                                 wiped.height * UnitsPerCell});
    for (int x = -2 * kBeyond; x <= 2 * kBeyond; ++x)
      for (int z = -2 * kBeyond; z <= 2 * kBeyond; ++z) again.insert({cell.first + x, cell.second + z});
  }
  for (const Cell& cell : again) {
    const Vec2 middle = Vec2(cell.first, cell.second) + 0.5f;
    for (auto [next, end] = trails_.equal_range(cell); next != end; ++next) {
      ground.Paint(Terrain::Path, Terrain::Band({Wound(middle), Wound(middle)}, kWidth));
      for (int side = 0; side < 4; ++side) {
        if (const float length = LengthOf(next->second->sides_, side, middle, ground))
          ground.Paint(Terrain::Path,
                       Terrain::Band({Wound(middle), Wound(middle + kSides[side] * length)}, kWidth));
      }
    }
  }
  for (const Cell& cell : now) Run::Get<Meadow>().Regrow(around(cell, kBeyond));
}

}  // namespace game
