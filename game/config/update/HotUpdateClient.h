// Brings templates, clips and sounds up to date: most while the game starts, a mini-game's when it is opened.
// server/AssetVersions.h has the other side.
#pragma once
#include <map>

#include "game/config/update/HotUpdateFlow.h"

namespace game {

class HotUpdateClient {
 public:
  using Progress = std::function<void(int64_t current, int64_t all, int64_t speed)>;

  // The server has switched it on.
  static bool IsUnlockHotUpdate();
  // Takes the place of an earlier call. `finish` comes when the required part is over; the game starts
  // meanwhile.
  void DealWithHotUpdate(const ws::GameConfig& config, std::function<void()> finish, Progress update);

  // Whether the mini-game with that manifest may start now. Else its download is offered.
  Task<bool> CheckGamePlayAssetVersion(std::string manifest);
  // Whether that mini-game's download is under way.
  bool CheckHotUpdateSoleFlow(const std::string& manifest) const;
  // The download that is under way, else a new one that has yet to be started.
  HotUpdateSoleFlow& GetHotUpdateSoleFlow(const std::string& manifest);

 private:
  Task<> OnHotUpdate(AssetVersionList coming, std::function<void()> finish, std::stop_token stop);

  AssetVersionList downloadVersions_;
  std::optional<HotUpdateFlow> hotUpdateFlow_;
  std::map<std::string, HotUpdateSoleFlow> hotUpdateSoleFlows_;
  StopScope running_;
};

}  // namespace game
