// The game's name, painted letter by letter as on the lid of a toy box: each leans a little and has colours
// of its word.
#pragma once
#include "engine/ui/Text.h"

namespace game {

class GameTitle : public Text {
 public:
  void Paint(Painter& painter) override;
};

}  // namespace game
