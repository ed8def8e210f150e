// The ways that the demonstrating hand flies: from what it carries over where that belongs. Points of the
// window in pixels; empty when nothing of it is on the screen.
#pragma once
#include <vector>

#include "engine/core/Math.h"

namespace game {

// Pending
struct FlyAnimation {
  static std::vector<engine::Vec2> GetCollectPath(bool isCollect) { return {}; }
  static std::vector<engine::Vec2> GetCowPath() { return {}; }
  static std::vector<engine::Vec2> GetCowSlidePath() { return {}; }
  static std::vector<engine::Vec2> GetCulturePath() { return {}; }
  static std::vector<engine::Vec2> GetCultureSlidePath() { return {}; }
  static std::vector<engine::Vec2> GetMushroom1Path() { return {}; }
  static std::vector<engine::Vec2> GetMushroom2Path() { return {}; }
  static std::vector<engine::Vec2> GetMushroom3Path() { return {}; }
};

}  // namespace game
