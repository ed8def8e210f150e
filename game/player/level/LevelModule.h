// What each level of the player brings.
#pragma once
#include <vector>

#include "game/shell/BaseModule.h"

namespace game {

class LevelModule : public BaseModule {
 public:
  LevelModule() : BaseModule(ModuleType::Farm) {}

  // Adds the items and then the buildings that the level unlocks, but for those that the list has already and
  // those without a picture.
  static void AddGridItems(std::vector<int>& list, int level);
  // The items of all levels below that one.
  static std::vector<int> GetCurLevelUnlockItemList(int level);
};

}  // namespace game
