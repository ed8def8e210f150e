/*
 * Reads CSV tables into vectors of typed rows and turns an error text from CsvHelper into an
 * exception. LoadCommonConfig fills the tables that the loader keeps, while the other loaders read
 * their file anew at each call and leave the rows to the caller. Those that build on configPath
 * need it set before.
 */
#include "game/minigames/tilematch/config/ConfigLoader.h"

#include <stdexcept>

namespace game::AnimalMatch {

void ConfigLoader::Check(const std::string& error) {
  if (!error.empty()) throw std::runtime_error(error);
}

void ConfigLoader::LoadCommonConfig() {
  // Each table replaces the old one only after it was read whole. When one throws, those before it
  // are already new and the rest stay as they were.
  ChessConfig = LoadConfig<ChessConfigData>("tilematch/ChessConfigData.csv");
  RewardConfig = LoadConfig<RewardConfigData>("tilematch/RewardConfig.csv");
  commonResourcesConfig = LoadConfig<CommonResourcesConfig>("tilematch/CommonResourcesConfig.csv");
}

std::vector<LevelInfoConfig> ConfigLoader::GetChessBoardConfig(int level) const {
  return isSpecialFolder ? LoadConfigSpecailFloder<LevelInfoConfig>(level)
                         : LoadLocalConfig<LevelInfoConfig>(
                               fmt::format("{}/LevelInfoNewConfig{}.csv", configPath, level));
}

std::vector<LevelTemplateConfigData> ConfigLoader::GetTemplateData(const std::string& templateName) const {
  return LoadLocalConfig<LevelTemplateConfigData>(fmt::format("{}/{}.csv", configPath, templateName));
}

std::vector<RewardConfigData> ConfigLoader::GetRewardConfigDataConfig() const {
  return LoadLocalConfig<RewardConfigData>(configPath + "/RewardConfig.csv");
}

// The pointer leads into ChessConfig, so it must not be kept across another LoadCommonConfig.
const ChessConfigData* ConfigLoader::FindChess(int id) const {
  const auto found = std::ranges::find(ChessConfig, id, &ChessConfigData::ID);
  return found == ChessConfig.end() ? nullptr : &*found;
}

}  // namespace game::AnimalMatch
