// A picture of an island.
#pragma once
#include "game/art/land/SampleIsland.h"
#include "game/art/land/StillPicture.h"

namespace game {

// Builds an island with the function it was given and shows it as a still picture from one fixed
// place at noon.
class IslandPicture : public StillPicture {
 public:
  explicit IslandPicture(void (*build)(engine::RenderWorld&) = BuildSampleIsland) : build_(build) {}

 protected:
  engine::Shot Arrange(engine::RenderWorld& world) override;

 private:
  void (*build_)(engine::RenderWorld& world);
};

}  // namespace game
