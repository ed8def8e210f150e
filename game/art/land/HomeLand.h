// The island that a farm stands on, and the sea round it.
#pragma once
#include "engine/render/RenderWorld.h"
#include "engine/render/Terrain.h"
#include "engine/scene/Object.h"

namespace game {

// Ground in the game's colours, all of it water yet. The area is in units.
std::shared_ptr<engine::Terrain> MakeGround(const engine::Rect& area);

class HomeLand : public engine::Component {
 public:
  // Rectangles that must be dry, in units. The coast winds round them, with a beach before it.
  explicit HomeLand(std::vector<engine::Rect> dry = {}) : dry_(std::move(dry)) {}
  HomeLand(const HomeLand& other) : Component(other), dry_(other.dry_) {}

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Rect Extent() const;
  void Raise(engine::Terrain& ground) const;
  void Dress(engine::Terrain& ground);

  std::vector<engine::Rect> dry_;
  std::vector<engine::InstanceId> dressing_;  // rocks, palms and woods that nobody can move
};

}  // namespace game
