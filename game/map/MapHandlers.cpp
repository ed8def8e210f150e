/*
 * Ties the server's messages about the map to the code that takes them in. BindMapHandlers
 * registers each name with its handler; two names share OperateUnits, since their payload is of
 * the same type and concerns both the buildings and the prop items. The names bound with Kind get
 * no handler here, just the mark about refusals.
 */
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"
#include "game/social/PropItemModule.h"

namespace game {

namespace {

void OperateUnits(const ws::MultiOperateUnitResp& resp) {
  GameManager::BuildDataModule().PushMultiOperateUnitResp(resp);
  GameManager::PropItemModule().OnGameStealDefenseChange(resp);
}

// The update is pending whatever its payload says.
void UpgradeVersion(const ws::Resp& resp) {
  auto& map = Run::Get<BuildDataManager>();
  // Set before the payload is read, so that a payload that can't be read doesn't lose the fact
  // that an update is due.
  map.SetUpdateVersion();
  map.HandleVersionUpdates(ReadPayload<ws::PushUpgradeCvc>(resp));
}

}  // namespace

void BindMapHandlers(ServerEventManager& on) {
  on.Push("user.asset.get", &BuildDataManager::OnGetUserAssets).Question().Needed().WholeState();
  on.Push("game.upgrade.cvc", &UpgradeVersion).Urgent();
  on.Push("building.start.unlock.region", &AreaModule::GetUnlockRegionResp);

  on.Push("game.product.update", &BuildDataModule::ProductInfoUpdate);
  on.Push("building.confirm.unlock.region", &OperateUnits);
  on.Push("resource.unit.multi.operate", &OperateUnits).TellsRefusal();
  on.Push("game.building.update", &BuildDataModule::GetBuildingUpdate);

  on.Push("building.map.unlock", &MapLockModule::RefreshUnlockMap).TellsRefusal();

  on.Kind("game.build.finish").TellsRefusal();
  on.Kind("game.user.unit.list").TellsRefusal();
}

}  // namespace game
