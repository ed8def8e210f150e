#include "game/player/level/LevelModule.h"

#include "engine/core/Log.h"
#include "game/base/kits/CollectionKit.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelInfo.h"

namespace game {

namespace {

void AddShown(std::vector<int>& list, const std::vector<int>& ids) {
  for (const int id : ids) {
    if (ItemArt::IsExistSprite(id))
      CollectionKit::AddNoContains(list, id);
    else
      LogInfo("----{}----没有获取到对应图片", id);
  }
}

}  // namespace

void LevelModule::AddGridItems(std::vector<int>& list, int level) {
  AddShown(list, LevelInfo::GetLevelUnlockItemList(level));
  AddShown(list, LevelInfo::GetLevelBuildUnlockList(level));
}

std::vector<int> LevelModule::GetCurLevelUnlockItemList(int level) {
  std::vector<int> items;
  for (int lower = 0; lower < level; ++lower) AddShown(items, LevelInfo::GetLevelUnlockItemList(lower));
  return items;
}

}  // namespace game
