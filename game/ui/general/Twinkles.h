// Little stars that flare up here and there within its box and fade again, for as long as it is shown.
#pragma once
#include "engine/ui/Visual.h"

namespace game {

class Twinkles : public Visual {
 public:
  int count = 7;    // at any time
  float size = 44;  // of one at its brightest
  FIELDS(count, size)

  void Paint(Painter& painter) override;
};

}  // namespace game
