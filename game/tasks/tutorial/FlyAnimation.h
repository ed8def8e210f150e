// The ways that the demonstrating hand flies: from what it carries over where that belongs. Points of the
// window in pixels; empty when nothing of it is on the screen.
#pragma once
#include <initializer_list>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Object.h"

namespace game {

struct FlyAnimation : engine::Component {
  // A copied icon that flies such a way, if there is one, and how it ends.
  engine::Ref<engine::Object> buttonCopy;
  void StopAnim();

  // The basket over the ripe fields, or wheat over the empty ones.
  static std::vector<engine::Vec2> GetCollectPath(bool isCollect);
  // A product into a workshop's queue, and a stroke over what is done there.
  static std::vector<engine::Vec2> GetCowPath();
  static std::vector<engine::Vec2> GetCowSlidePath();
  // Feed to each animal, and a stroke over what they give.
  static std::vector<engine::Vec2> GetCulturePath();
  static std::vector<engine::Vec2> GetCultureSlidePath();
  // The three best paths over the first bed of mushrooms.
  static std::vector<engine::Vec2> GetMushroom1Path();
  static std::vector<engine::Vec2> GetMushroom2Path();
  static std::vector<engine::Vec2> GetMushroom3Path();

  // The middles of those that can be seen; see engine/ui/FindShown.h for their names.
  static std::vector<engine::Vec2> GetLocals(std::initializer_list<std::string_view> names);
};

}  // namespace game
