// Round clouds that swell all over a scene until they cover it. They billow also when they wait.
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
