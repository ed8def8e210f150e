// Small warm lights that drift over grass and bushes at night.
#pragma once
#include "engine/render/Terrain.h"
#include "engine/stage/Accent.h"

namespace game {

class Fireflies : public engine::Accent {
 public:
  // They live where the ground has grass now. The area is in units.
  Fireflies(const engine::Terrain& ground, const engine::Rect& area);
  void Show(engine::RenderWorld& world) const override;
  void ShowAt(double seconds, engine::RenderWorld& world) const;

 private:
  std::vector<engine::Vec3> homes_;
};

}  // namespace game
