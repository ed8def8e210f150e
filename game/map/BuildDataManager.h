// The registry of what stands on the home map: constructions, crops and areas, by the server's ids.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class BuildDataManager {
 public:
  bool IsGetGameConfigResp = false;  // this sign-in has its configuration
  bool isOnGetUserAssets = false;    // the player's state is applied
  bool IsMainSceneLoaded = false;    // the home scene is up, with all its units

  void OnGetUserAssets(const ws::GetUserAssetResp& message) {}
  void GetUnlockRegionResp(const ws::UnlockRegionResp& message) {}
  // A newer version of the game is required: the player's state isn't applied any more.
  void SetUpdateVersion() {}
  void HandleVersionUpdates(const ws::PushUpgradeCvc& message) {}
};

}  // namespace game
