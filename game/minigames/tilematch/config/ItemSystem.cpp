#include "game/minigames/tilematch/config/ItemSystem.h"

#include "engine/core/Run.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/rules/BattleManager.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"

namespace game::AnimalMatch {

bool ItemSystem::CheckLevelIsHard(int level) {
  if (level > BattleManager::kRandomLevelStarts) return RandomLevelsNew::IsHard(level);
  return level == 30 || level == 46 || level == 66 || level == 84 || level == 93 || level == 100;
}

bool ItemSystem::CheckCurrentLevelIsHard() {
  return CheckLevelIsHard(Run::Get<SaveSystem>().Instance().currentlevel);
}

}  // namespace game::AnimalMatch
