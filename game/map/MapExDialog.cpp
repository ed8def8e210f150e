/*
 * Unlocks the given plot at once when the player has the people and the items that the next plot
 * in turn costs, and does nothing otherwise.
 */
#include "game/map/MapExDialog.h"

#include "game/map/MapLockModule.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/GameManager.h"

namespace game {

void MapExDialog::ShowDialog(int plotId) {
  MapLockModule& land = GameManager::MapLockModule();
  const NewPlayerData& player = GameManager::PlayerData();
  const int next = land.NextPlot();
  if (player.Population() >= MapLockModule::GetPeopleCost(next) &&
      player.CheckItemsIsEnough(MapLockModule::GetCostList(next)))
    land.UnlockMap(plotId);
}

}  // namespace game
