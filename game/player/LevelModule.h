// What each level of the player brings.
#pragma once
#include <vector>

#include "game/shell/BaseModule.h"

namespace game {

class LevelModule : public BaseModule {
 public:
  LevelModule() : BaseModule(ModuleType::Farm) {}

  // The items and then the buildings that the level unlocks, each once, without those that have no picture.
  static std::vector<int> GetUnlocks(int level);
  // The items of all levels below that one.
  static std::vector<int> GetCurLevelUnlockItemList(int level);
};

}  // namespace game
