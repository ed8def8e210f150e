// Music and sounds, with the player's switches for them.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SoundModule : public BaseModule {
 public:
  SoundModule() : BaseModule(ModuleType::Common) {}

  void InitMusic() {}
};

}  // namespace game
