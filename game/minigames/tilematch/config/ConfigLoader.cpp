#include "game/minigames/tilematch/config/ConfigLoader.h"

#include <stdexcept>

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/tilematch/config/UserData.h"
#include "game/minigames/tilematch/rules/BattleManager.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"

namespace game::AnimalMatch {

namespace {

constexpr std::string_view kResources = "Assets/Functions/AnimalMatch/AssetBundleResources/",
                           kSprites = "Assets/halcyraartresource/AnimalMatch/Sprite/";

std::string Under(std::string_view folder, const std::string& path) { return std::string(folder) + path; }

}  // namespace

void ConfigLoader::Check(const std::string& error) {
  if (!error.empty()) throw std::runtime_error(error);
}

void ConfigLoader::LoadCommonConfig() {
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

const ChessConfigData* ConfigLoader::FindChess(int id) const {
  const auto found = std::ranges::find(ChessConfig, id, &ChessConfigData::ID);
  return found == ChessConfig.end() ? nullptr : &*found;
}

CommonResourcesSystem::Rows CommonResourcesSystem::GetAll(CommonResourcesType type) {
  Rows rows;
  std::ranges::copy_if(Run::Get<ConfigLoader>().commonResourcesConfig, std::back_inserter(rows),
                       [type](const CommonResourcesConfig& row) { return row.Type == type; });
  return rows;
}

const std::string& CommonResourcesSystem::PathName(CommonResourcesType type, int number,
                                                   std::string_view use) {
  const std::string id = fmt::format("{:04}{}", number, use);
  for (const CommonResourcesConfig& row : Run::Get<ConfigLoader>().commonResourcesConfig)
    if (row.Type == type && row.ID == id) return row.PathName;
  throw std::runtime_error(fmt::format("no resource {} of the type {}", id, int(type)));
}

std::string SoundsResouceController::GetSoundsInfo(int sound) {
  return Under(kResources, CommonResourcesSystem::PathName(CommonResourcesType::Sounds, sound, "01"));
}

std::string ChessBoardController::GetBoardPrefab(BoardType slot) {
  return Under(kResources, CommonResourcesSystem::PathName(CommonResourcesType::GameObject, int(slot), "02"));
}

std::string RewardImgControler::GetRewardImageInfo(int reward) {
  return Under(kResources, CommonResourcesSystem::PathName(CommonResourcesType::Sprite, reward, "04"));
}
std::string RewardImgControler::GetPropsImageInfo(int prop) {
  return Under(kSprites, CommonResourcesSystem::PathName(CommonResourcesType::Sprite, prop, "05"));
}

Phrase GuideTextController::GetTexInfo(int entry) {
  return LanguageHelper::Text(CommonResourcesSystem::PathName(CommonResourcesType::Text, entry, "01"));
}
Phrase GuideTextController::GetPropsTitle(int prop) {
  return LanguageHelper::Text(CommonResourcesSystem::PathName(CommonResourcesType::Text, prop, "03"));
}
Phrase GuideTextController::GetPropsIntroduction(int prop) {
  return LanguageHelper::Text(CommonResourcesSystem::PathName(CommonResourcesType::Text, prop, "04"));
}

bool ItemSystem::CheckLevelIsHard(int level) {
  if (level > BattleManager::kRandomLevelStarts) return RandomLevelsNew::IsHard(level);
  return level == 30 || level == 46 || level == 66 || level == 84 || level == 93 || level == 100;
}

bool ItemSystem::CheckCurrentLevelIsHard() {
  return CheckLevelIsHard(Run::Get<SaveSystem>().Instance().currentlevel);
}

}  // namespace game::AnimalMatch
