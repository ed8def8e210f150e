/*
 * Ties the server's pushes about the player to the module methods that take them in. Goods, locks
 * and stores go to StashModule, a new level to LevelModule and the daily sign-in to SignInModule.
 */
#include "game/player/daily/SignInModule.h"
#include "game/player/level/LevelModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindPlayerHandlers(ServerEventManager& on) {
  // The name has to match the server's exactly, or the push won't find its method.
  on.Push("game.resource.change", &StashModule::OnPushForUserResourceChange);
  on.Push("game.unit.lock.change", &StashModule::OnPushUnitLockListChange);
  on.Push("game.unit.store.change", &StashModule::InitTakeInBuildData).WholeState();
  on.Push("game.tmp.store.info", &StashModule::GetPushTmpStoreInfo).WholeState();
  on.Push("game.material.info", &StashModule::GetPushMaterialInfo);

  on.Push("game.user.upgrade.info", &LevelModule::RaiseLevel);
  on.Push("game.daily.sign.info", &SignInModule::GetPushDailySignInfo);
}

}  // namespace game
