/*
 * Connects the server's "game.offline.settings" push to OfflineNotifyModule, on the event manager
 * that the caller passes in.
 */
#include "game/account/notify/OfflineNotifyModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindAccountHandlers(ServerEventManager& on) {
  on.Push("game.offline.settings", &OfflineNotifyModule::OnPushOfflineSettings);
}

}  // namespace game
