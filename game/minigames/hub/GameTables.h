// The tables of the mini-games, a folder for each: those that ship with the game until the server has newer
// ones. Whatever goes wrong with a download, the tables that worked stay.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/core/JsonValue.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/GameModuleId.h"

namespace game {

class GameTables {
 public:
  // What the server has for each game.
  void InitByGameConfig(const ws::GetGameConfigResp& config);

  // Where the game's tables are, such as "…/conf/MatchConfig".
  static std::string ConfigPath(GameModuleId game);
  // Brings them up to date. False when there are none at all then. A later call for the same game takes its
  // place.
  Task<bool> OnDownloadConf(GameModuleId game);

  // The text of a file; empty when it can't be read.
  static std::string GetTextForStreamingAssetsEdit(const std::string& path);
  static engine::JsonValue EditLoadJsonNodeFromFile(const std::string& path);

 private:
  struct BaseConfig {
    std::string key, md5, url;
  };
  static Task<bool> DownloadFile(BaseConfig file, std::string savePath, std::stop_token stop);

  std::map<GameModuleId, std::vector<BaseConfig>> configs_;
  std::map<GameModuleId, engine::StopScope> downloads_;
};

}  // namespace game
