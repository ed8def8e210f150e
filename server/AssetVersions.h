// Newer templates, clips and sounds than the game was built with. They lie in a folder:
//
//   3/required/Halcyra/views/SettingDialog.view       version / when it is fetched / manifest / asset
//   3/optional/HalcyraDynamic/Sound/cow.mp3
//   3/games/IsLand/clips/Boat.clips                   when its mini-game is opened
//   4-coming/required/…                               fetched ahead, and used once it is renamed to "4"
//
// The highest number counts. Without any, clients are told that there are no updates.
#pragma once
#include <filesystem>
#include <map>

#include "game/protocol/game/session.pb.h"
#include "server/Routes.h"

namespace server {

class AssetVersions {
 public:
  static constexpr const char* kPath = "/assets/";

  // Replaces what was loaded before.
  void Load(const std::string& folder);
  void AddPages(Routes& routes) const;
  // With addresses at that host.
  void Announce(const std::string& host, ::game_social_sdk::GameConfig& config) const;

 private:
  using Version = ::game_social_sdk::ResourceSync;
  Version Read(const std::filesystem::path& folder, int number);
  // The checksum, under which the bytes can be had.
  std::string Keep(std::string bytes);

  Version current_, coming_;
  KeptFiles files_;
};

}  // namespace server
