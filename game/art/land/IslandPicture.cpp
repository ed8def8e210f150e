#include "game/art/land/IslandPicture.h"

namespace game {

Shot IslandPicture::Arrange(RenderWorld& world) {
  constexpr float kDistance = 36;  // cells
  build_(world);
  // Houses stand low enough for a title over them.
  return {.eye = IslandEye({-1.7f, 2.7f}, kDistance), .ambience = Ambience::Noon(), .middle = 2 * kDistance};
}

}  // namespace game
