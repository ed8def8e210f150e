// Shows what something costs beside what the player has, and lets them pay.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/config/ItemConf.h"

namespace game {

// Pending
struct MaterialDialog {
  struct Context {
    int unitId = 0;
    std::vector<ItemConf> costs;
    std::function<void(bool paid)> onClose;
    std::string title;
  };
  static void ShowDialog(const Context& context) { context.onClose(true); }
};

}  // namespace game
