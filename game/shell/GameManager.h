// The driver of the game: brings it up, runs its frames and leads to its modules.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/Modules.h"

namespace game {

// Pending
class GameManager : public Modules {
 public:
  void GetGameConfigRespData(const ws::GetGameConfigResp& message) {}
  void OnGetEnterGame() {}
  void PushPushServerTimeToClientResp(const ws::PushServerTimeToClientResp& message) {}
  void OnPushUserUpgradeInfo(const ws::PushUserUpgradeInfo& message) {}
  void OnGetUserInfo(const ws::GetUserInfoResp& message) {}
  void OnPushUserOtherDeviceLogin(const ws::PushUserOtherDeviceLogin& message) {}
};

}  // namespace game
