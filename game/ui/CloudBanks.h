// Clouds that drift in from both sides until they cover a scene. They move a little also when they wait.
#pragma once
#include "engine/ui/Visual.h"

namespace game {

class CloudBanks : public Visual {
 public:
  float cover = 0;  // 1: nothing shows through

  Hit Test(Vec2) const override { return Hit::Caught; }
  void Paint(Painter& painter) override;
};

}  // namespace game
