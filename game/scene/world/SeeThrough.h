// Fades what stands between the player and a thing that they are busy with.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class ModelView;

class SeeThrough {
 public:
  ~SeeThrough() { End(); }
  // Asked in each frame, as the thing and the camera move. What hides the thing no longer is solid again a
  // moment later: a small thing is carried past many gaps.
  void Reveal(const engine::Object& hidden);
  void End();

 private:
  struct Faded {
    engine::Ref<ModelView> view;
    double hidAt = 0;  // when it last stood before the thing
  };
  void Fade(ModelView& view);

  std::vector<Faded> faded_;
};

}  // namespace game
