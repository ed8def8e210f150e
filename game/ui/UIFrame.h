// The base of the full-screen frames: editing the island, planting, harvesting.
#pragma once
#include "game/ui/BaseUI.h"

namespace game {

class UIFrame : public BaseUI {
 public:
  void Close() override;
};

}  // namespace game
