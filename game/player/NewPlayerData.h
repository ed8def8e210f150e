// What the player has: counts of items, currencies, level and experience.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NewPlayerData : public BaseModule {
 public:
  NewPlayerData() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
