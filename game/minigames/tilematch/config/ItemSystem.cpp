/*
 * Passes the current player's level to RandomLevelsNew; until LoadUserData has run, that level is
 * 0.
 */
#include "game/minigames/tilematch/config/ItemSystem.h"

#include "engine/core/Run.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"

namespace game::AnimalMatch {

bool ItemSystem::CheckCurrentLevelIsHard() {
  return RandomLevelsNew::IsHard(Run::Get<SaveSystem>().Instance().currentlevel);
}

}  // namespace game::AnimalMatch
