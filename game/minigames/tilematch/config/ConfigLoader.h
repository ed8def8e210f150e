// The tables of animal tiles. Those of pieces and resources ship with the game; levels, templates and
// rewards are in a folder that the server keeps up to date.
#pragma once
#include <fmt/format.h>

#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "game/base/csv/CsvHelper.h"
#include "game/minigames/tilematch/config/MatchRecords.h"

namespace game::AnimalMatch {

class ConfigLoader {
 public:
  // The folder of levels, templates and rewards.
  std::string configPath;
  // Levels that are still being drawn: they come from the data folder itself.
  bool isSpecialFolder = false;

  std::vector<ChessConfigData> ChessConfig;
  std::vector<RewardConfigData> RewardConfig;
  std::vector<CommonResourcesConfig> commonResourcesConfig;

  // All of these throw std::runtime_error for a table that can't be read.
  void LoadCommonConfig();
  std::vector<LevelInfoConfig> GetChessBoardConfig(int level) const;
  std::vector<LevelTemplateConfigData> GetTemplateData(const std::string& templateName) const;
  std::vector<RewardConfigData> GetRewardConfigDataConfig() const;
  template <class T>
  static std::vector<T> LoadConfigSpecailFloder(int level) {
    return LoadLocalConfig<T>(fmt::format("{}/LevelInfoNewConfig{}.csv", engine::Files::DataFolder(), level));
  }

  // Null for a piece without a row.
  const ChessConfigData* FindChess(int id) const;

  template <class T>
  static std::vector<T> LoadConfig(const std::string& builtInFile) {
    std::vector<T> rows;
    Check(CsvHelper::ReadBuiltIn(builtInFile, rows));
    return rows;
  }
  template <class T>
  static std::vector<T> LoadLocalConfig(const std::string& path) {
    std::vector<T> rows;
    Check(CsvHelper::ReadFile(path, rows));
    return rows;
  }

 private:
  static void Check(const std::string& error);
};

}  // namespace game::AnimalMatch
