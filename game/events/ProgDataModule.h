// Tracks of progress with rewards on the way.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ProgDataModule : public BaseModule {
 public:
  ProgDataModule() : BaseModule(ModuleType::Common) {}

  void GetGameUserProg(const ws::GameUserProg& message) {}
};

}  // namespace game
