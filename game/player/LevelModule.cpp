/*
 * Gathers what levels unlock from LevelInfo's lists, for one level or for all below one. Both
 * methods pass their ids through AddShown, which drops repeats and ids without a sprite.
 */
#include "game/player/LevelModule.h"

#include "engine/core/Log.h"
#include "game/base/kits/CollectionKit.h"
#include "game/player/ItemArt.h"
#include "game/player/LevelInfo.h"

namespace game {

namespace {

void AddShown(std::vector<int>& list, const std::vector<int>& ids) {
  for (const int id : ids) {
    // An id without a sprite is only logged, and the rest of the list goes on.
    if (ItemArt::IsExistSprite(id))
      CollectionKit::AddNoContains(list, id);
    else
      LogInfo("----{}----没有获取到对应图片", id);
  }
}

}  // namespace

std::vector<int> LevelModule::GetUnlocks(int level) {
  std::vector<int> unlocks;
  AddShown(unlocks, LevelInfo::GetLevelUnlockItemList(level));
  AddShown(unlocks, LevelInfo::GetLevelBuildUnlockList(level));
  return unlocks;
}

std::vector<int> LevelModule::GetCurLevelUnlockItemList(int level) {
  std::vector<int> items;
  // The level itself is left out: for 3 this reads the lists of 0, 1 and 2.
  for (int lower = 0; lower < level; ++lower) AddShown(items, LevelInfo::GetLevelUnlockItemList(lower));
  return items;
}

}  // namespace game
