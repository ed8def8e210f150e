// Asks whether the player wants to pay for one more slot.
#pragma once
#include <functional>

#include "game/config/ItemConf.h"

namespace game {

// Pending
struct SlotExpansionDialog {
  struct Context {
    int unitId = 0;
    ItemConf price;
    std::function<void()> onSure;
  };
  static void ShowDialog(const Context& context) { context.onSure(); }
};

}  // namespace game
