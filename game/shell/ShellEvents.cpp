/*
 * Binds six server events to methods of GameManager. The parameter type of each method decides how
 * Push reads the payload. No marks are set here, so these calls leave the kinds plain.
 */
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindShellEvents(ServerEventManager& on) {
  on.Push("user.game.config", &GameManager::GetGameConfigRespData);
  on.Push("user.server.time", &GameManager::PushPushServerTimeToClientResp);
  on.Push("41201", &GameManager::OnPushUserOtherDeviceLogin);
  on.Push("game.enter.v2", &GameManager::OnGetEnterGame);
  on.Push("game.user.upgrade.info", &GameManager::OnPushUserUpgradeInfo);
  on.Push("rpc.user.info.get", &GameManager::OnGetUserInfo);
}

}  // namespace game
