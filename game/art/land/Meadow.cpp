/*
 * Fills the cells of an area with plants and pebbles, a few rows at a time, and clears them where
 * something is built. Sowing only sets the bounds and the room function; tending then grows the
 * cells along x. A change removes a cell's plants at once and notes the cell, which the next
 * tending grows anew unless it is covered. The dice are seeded by a cell's coordinates, so with
 * the same room it comes up the same.
 */
#include "game/art/land/Meadow.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/noise.hpp>

#include "engine/core/HiddenWork.h"
#include "engine/core/Run.h"
#include "game/art/ModelLibrary.h"
#include "game/art/kit/Dice.h"
#include "game/art/kit/MeshBuilder.h"

namespace game {
namespace {

constexpr float kBeside = 0.04f;  // how far from an edge the pebbles lie

// The place beside an edge that is nearest, if one is near.
Vec2 ToEdge(const Meadow::Room& room, Vec2 place) {
  constexpr float kStep = 0.05f;
  const float here = room(place);
  const Vec2 away(room(place + Vec2(kStep, 0)) - here, room(place + Vec2(0, kStep)) - here);
  // The differences are the slope times the step, so where room grows by 1 per cell this moves by
  // kBeside - here: with 0.3 here, 0.26 back towards the edge. Near bends it can miss, so Grow
  // measures again.
  return place + away * ((kBeside - here) / kStep);
}

}  // namespace

float Meadow::RoomOn(const Terrain& ground, Vec2 place) {
  constexpr float kBeach = 3.4f;  // units from the water
  const Vec4 depths = ground.Depths(place * UnitsPerCell);
  return depths[Terrain::Land] < kBeach
             ? -1
             : -std::max(depths[Terrain::Path], depths[Terrain::Sand]) / UnitsPerCell;
}

void Meadow::Sow(RenderWorld& world, const Rect& area, Room room) {
  // Comes before world_ changes, as the old plants must leave the old world. The counts of
  // covering things stay.
  Clear();
  world_ = &world;
  room_ = std::move(room);
  low_ = IVec2(glm::floor(Vec2(area.x, area.y)));
  high_ = IVec2(glm::ceil(Vec2(area.Right(), area.Top())));
  grownTo_ = low_.x;
}

void Meadow::Clear() {
  for (auto& [place, cell] : cells_) {
    for (InstanceId plant : cell.plants) world_->Remove(plant);
    cell.plants.clear();
  }
  changed_.clear();
  // Empty bounds count as grown, so Tend sows nothing until the next Sow.
  low_ = high_ = IVec2(0);
  grownTo_ = 0;
}

void Meadow::Change(const Rect& area, int covers) {
  // What only touches a cell leaves it as it is.
  const IVec2 low(glm::floor(Vec2(area.x, area.y) + 0.1f)),
      high(glm::ceil(Vec2(area.Right(), area.Top()) - 0.1f));
  for (int x = low.x; x < high.x; x++) {
    for (int z = low.y; z < high.y; z++) {
      Cell& cell = cells_[{x, z}];
      const bool wasCovered = cell.covered > 0;
      cell.covered += covers;
      // Another thing still covers the cell: when one of two goes, 2 becomes 1 and nothing can
      // grow yet.
      if (wasCovered && cell.covered > 0) continue;
      for (InstanceId plant : cell.plants) world_->Remove(plant);
      cell.plants.clear();
      changed_.emplace(x, z);
    }
  }
}

void Meadow::Tend() {
  constexpr int kRowsAtOnce = 4;
  // Before the new rows grow, or what has changed in them would grow twice.
  for (const auto& place : std::exchange(changed_, {})) Grow(place, cells_[place]);
  if (IsGrown()) return;
  Run::Get<HiddenWork>().DoPart([this] {
    for (int row = 0; row < kRowsAtOnce && !IsGrown(); ++row) {
      const int x = grownTo_++;
      for (int z = low_.y; z < high_.y; ++z) Grow({x, z}, cells_[{x, z}]);
    }
    return !IsGrown();
  });
}

void Meadow::Grow(IVec2 at, Cell& cell) {
  // A changed cell in a row not yet reached is left alone here and grows with its row.
  if (cell.covered || at.x < low_.x || at.y < low_.y || at.x >= grownTo_ || at.y >= high_.y) return;
  Dice dice(fmt::format("{} {}", at.x, at.y));
  auto put = [&](std::string_view name, int variants, Vec2 place, float size) {
    const Vec3 position(place.x * UnitsPerCell, 0, place.y * UnitsPerCell);
    Mat4 transform = glm::translate(Mat4(1), position);
    transform = glm::rotate(transform, dice.Between(0, 6.283f), {0, 1, 0});
    const auto plants = Run::Get<ModelLibrary>()
                            .Get(name, dice.Below(variants))
                            .AddTo(*world_, glm::scale(transform, Vec3(size)), {.castsShadow = false});
    cell.plants.insert(cell.plants.end(), plants.begin(), plants.end());
  };
  const Vec2 middle = Vec2(at) + 0.5f;
  // Wide patches: lush ones, and calm ones where nothing grows.
  const float lush = glm::simplex(middle * 0.11f), color = glm::simplex(middle * 0.16f + 40.f);
  for (int i = 0; i < 3; i++) {
    const Vec2 place = middle + Vec2(dice.Around(0.5f), dice.Around(0.5f));
    const float free = room_(place);
    if (free > 0.15f && dice.Chance(0.45f + 0.25f * lush)) put("grass", 4, place, dice.Between(0.9f, 1.4f));
  }
  // From the middle to a corner is 0.71 cells, so with room for 1 no edge crosses the cell.
  const bool mayHaveEdge = room_(middle) < 1;
  std::vector<Vec2> pebbles;  // apart from each other: a heap would look swept together
  for (int i = 0; i < 8 && mayHaveEdge; i++) {
    const Vec2 place = ToEdge(room_, middle + Vec2(dice.Around(0.5f), dice.Around(0.5f)));
    const bool isApart =
        std::ranges::none_of(pebbles, [&](Vec2 other) { return glm::distance(place, other) < 0.25f; });
    const bool isInGroup = glm::simplex(place * 0.9f) > -0.1f;  // with gaps between the groups
    // A place that slid into another cell is dropped, or changes there would not remove its
    // pebbles. On the beach room is -1 all over, so ToEdge stays put and the second test fails.
    if (IVec2(glm::floor(place)) != at || std::abs(room_(place) - kBeside) >= 0.05f || !isApart || !isInGroup)
      continue;
    pebbles.push_back(place);
    put("pebbles", 4, place, dice.Between(0.85f, 1.5f));
  }
  if (lush > -0.2f && room_(middle) > 0.4f && dice.Chance(0.2f + 0.4f * lush))
    put(color > 0.35f    ? "lilac_flowers"
        : color < -0.35f ? "pink_flowers"
                         : "flowers",
        3, middle, dice.Between(1, 1.25f));
}

}  // namespace game
