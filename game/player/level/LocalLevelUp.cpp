/*
 * Works out from the experience how many levels the player is ahead, adds them locally and shows
 * the congratulations.
 */
#include "game/player/level/LocalLevelUp.h"

#include "game/config/records/UserBaseConfig.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"

namespace game {

int LocalLevelUp::AddItemLevelIsChange() {
  const NewPlayerData& player = GameManager::PlayerData();
  for (const LevelConfData& row : LevelInfo::GetLevelDataList()) {
    // The first mark not yet passed belongs to the level after the one earned: at level 3, if that
    // row is level 6, the result is 6 - 3 - 1 = 2.
    if (row.exp >= player.Exp()) return std::max(0, row.level - player.Level() - 1);
  }
  return 0;
}

void LocalLevelUp::AddLevel(int levels) {
  NewPlayerData& player = GameManager::PlayerData();
  if (levels <= 0 || player.Level() >= LevelInfo::GetMaxLevel()) return;
  player.AddPlayerResources({.itemList = {{kLevelKey, levels}}, .isAnim = false});
  if (!Run::Get<Situation>().isLoading) UpgradeLevelDialog::ShowDialog();
}

}  // namespace game
