// The handbook of decorations found so far.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class DecorationHandbookInfoModule : public BaseModule {
 public:
  DecorationHandbookInfoModule() : BaseModule(ModuleType::Farm) {}

  void GetDecorationHandbookInfo(const ws::DecorationHandbookInfo& message) {}
  void UpdateLocalActivityRedDot() {}
  // The player has got one.
  void AddDecorativeProgress(int unitId) {}

  // The player hasn't seen something new in the handbook.
  bool IsHaveRedDot() const { return false; }
};

}  // namespace game
