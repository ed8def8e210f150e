// An island far from home that nobody farms yet: meadows with a trodden way from one to the next, a beach
// round them all, and the sea.
#pragma once
#include <string>
#include <vector>

#include "engine/render/RenderWorld.h"
#include "engine/scene/Object.h"

namespace game {

class WildIsland : public engine::Component {
 public:
  // The rectangles, in units, are firm ground on which things may stand. Nothing wild hides them. What the
  // player came with floats off the first of them.
  explicit WildIsland(std::vector<engine::Rect> meadows = {}, std::string landing = {})
      : meadows_(std::move(meadows)), landing_(std::move(landing)) {}
  WildIsland(const WildIsland& other)
      : Component(other), meadows_(other.meadows_), landing_(other.landing_) {}

  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  float Inland(engine::Vec2 place) const;
  void Dress(const engine::Rect& area);
  void Furnish();

  std::vector<engine::Rect> meadows_;
  std::string landing_;  // a model
  std::vector<engine::InstanceId> dressing_;  // rocks, palms and woods along the coast
};

}  // namespace game
