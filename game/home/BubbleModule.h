// Status bubbles that follow buildings, crops, workers and plots.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class BubbleModule : public BaseModule {
 public:
  BubbleModule() : BaseModule(ModuleType::Common) {}

  void GetPushBuildTimeChange(const ws::Resp& resp) {}
  void OnOrderChange() {}
  void PlayBubbleChange() {}
};

}  // namespace game
