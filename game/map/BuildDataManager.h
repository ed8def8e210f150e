// The registry of what stands on the home map: constructions, crops and areas, by the server's ids.
#pragma once
#include <string>
#include <vector>

#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class BuildDataManager {
 public:
  bool isGetGameConfigResp = false;  // this sign-in has its configuration
  bool isOnGetUserAssets = false;    // the player's state is applied
  bool isMainSceneLoaded = false;    // the home scene is up

  void OnGetUserAssets(const ws::GetUserAssetResp& message) {}
  void GetUnlockRegionResp(const ws::UnlockRegionResp& message) {}
  // A newer version of the game is required: the player's state isn't applied any more.
  void SetUpdateVersion() {}
  void HandleVersionUpdates(const ws::PushUpgradeCvc& message) {}

  // Ready for the player's state to be built anew.
  void InitBuildDataManager() {}
  void UpdateAreaNpc() {}
  // The uids of the player's constructions, and of the plots with a crop on them.
  std::vector<std::string> Constructions() const { return {}; }
  std::vector<std::string> SowedPlants() const { return {}; }
};

}  // namespace game
