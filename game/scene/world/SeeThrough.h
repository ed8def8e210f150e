// Fades what stands between the player and a thing that they are busy with.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class ModelView;

class SeeThrough {
 public:
  ~SeeThrough() { End(); }
  // Asked in each frame, as the thing and the camera move. What no longer hides it is solid again.
  void Reveal(const engine::Object& hidden);
  void End() { Fade({}); }

 private:
  void Fade(std::vector<engine::Ref<ModelView>> views);

  std::vector<engine::Ref<ModelView>> faded_;
};

}  // namespace game
