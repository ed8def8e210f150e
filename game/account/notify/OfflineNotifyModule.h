// Notifications while the game is closed.
#pragma once
#include <string>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class OfflineNotifyModule : public BaseModule {
 public:
  OfflineNotifyModule() : BaseModule(ModuleType::Farm) {}

  void OnPushOfflineSettings(const ws::PushOfflineSettings& message) {}
  void UpdateCheckOfflineNotifyStateAndToken() {}
  void SendBandOfflineNotification(const std::string& registerToken) {}
};

}  // namespace game
