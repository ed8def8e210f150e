// The registry of what stands on the home map: constructions, crops and areas, by the server's ids. It is
// also where the player's state comes in.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Pending: what stands on the map
class BuildDataManager {
 public:
  bool isGetGameConfigResp = false;  // this sign-in has its configuration
  bool isOnGetUserAssets = false;    // the player's state is applied
  bool isMainSceneLoaded = false;    // the home scene is up

  // A sign-in begins. A state that still waits to be applied may be another player's.
  void ResetSignIn();

  // The player's state, at the sign-in and whenever it was asked for. Applied when the modules are ready;
  // the newest one counts.
  void OnGetUserAssets(const ws::GetUserAssetResp& message);
  // Raised once it is applied here.
  Signal<const ws::GetUserAssetResp&> onGetUserAssetsAction;

  void GetUnlockRegionResp(const ws::UnlockRegionResp& message) {}
  // A newer version of the game is required: the player's state isn't applied any more.
  void SetUpdateVersion() { isUpdateVersion_ = true; }
  void HandleVersionUpdates(const ws::PushUpgradeCvc& message) {}

  // Ready for the player's state to be built anew.
  void InitBuildDataManager() {}
  void UpdateAreaNpc() {}
  // The uids of the player's constructions, and of the plots with a crop on them.
  std::vector<std::string> Constructions() const { return {}; }
  std::vector<std::string> SowedPlants() const { return {}; }

 private:
  Task<> ProcessGetUserAssets(ws::GetUserAssetResp resp, std::stop_token stop);

  bool isUpdateVersion_ = false;
  StopScope state_;  // the newest state, until it is applied
};

}  // namespace game
