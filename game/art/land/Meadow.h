// Grass, flowers and pebbles that nobody planted. A place always grows the same, and what is built there
// covers it.
#pragma once
#include <functional>
#include <glm/gtx/hash.hpp>
#include <unordered_map>
#include <unordered_set>

#include "engine/render/RenderWorld.h"
#include "engine/render/Terrain.h"

namespace game {

class Meadow {
 public:
  // Tells how far a place is from anything that must stay free, and less than 0 in there. Along such edges
  // lie pebbles.
  using Room = std::function<float(engine::Vec2 place)>;
  // The room that a ground leaves by itself: none on the beach, and an edge along each path and square.
  static float RoomOn(const engine::Terrain& ground, engine::Vec2 place);

  // Sows an area in place of the one before; it comes up over the next frames. All places are x and z in
  // cells, from the middle of the world.
  void Sow(engine::RenderWorld& world, const engine::Rect& area, Room room);
  // Something stands there now, or does no more.
  void Cover(const engine::Rect& area, bool covered) { Change(area, covered ? 1 : -1); }
  // There is more room than before, or less.
  void Regrow(const engine::Rect& area) { Change(area, 0); }
  // To be called in each frame: what was sown comes up, and something grows wherever there is room again.
  void Tend();
  bool IsGrown() const { return grownTo_ == high_.x; }
  // Nothing grows anywhere.
  void Clear();

 private:
  struct Cell {
    int covered = 0;  // by so many things
    std::vector<engine::InstanceId> plants;
  };
  void Change(const engine::Rect& area, int covers);
  void Grow(engine::IVec2 place, Cell& cell);

  engine::RenderWorld* world_ = nullptr;
  Room room_;
  engine::IVec2 low_{0}, high_{0};                 // of what is sown
  int grownTo_ = 0;                                // of its x: what lies beyond comes up later
  std::unordered_map<engine::IVec2, Cell> cells_;  // those with plants or things on them
  std::unordered_set<engine::IVec2> changed_;      // those that have changed since they were tended
};

}  // namespace game
