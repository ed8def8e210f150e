// Tells Navigation where one can walk on the island: on the player's land, but for water and for what stands
// there. Fields, roads and bridges are walked over.
#pragma once
#include "game/rules/CellSet.h"

namespace game {

class WalkableGround {
 public:
  // Once a frame. It follows what is built, moved, dug and bought, as soon as nothing more changes.
  void Update();
  // At once: of the player's island, or of the one that they visit.
  void Survey();

 private:
  static size_t WaterMark();

  CellSet surveyed_;  // the free and taken cells as they were
  CellSet changed_;   // and as they were in the last frame, while they change
  size_t water_ = 0;
  double nextLook_ = 0;
};

}  // namespace game
