/*
 * Finds a resource by scanning the table that ConfigLoader holds for a type and an ID made of
 * number and use. The getters differ only in the type, the use and what they do with the result:
 * asset paths get a folder in front, texts go to LanguageHelper as keys.
 * ConfigLoader::LoadCommonConfig has to run first, since with an empty table each lookup by number
 * throws.
 */
#include "game/minigames/tilematch/config/CommonResources.h"

#include <stdexcept>

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"

namespace game::AnimalMatch {
namespace {

constexpr std::string_view kResources = "Assets/Functions/AnimalMatch/AssetBundleResources/",
                           kSprites = "Assets/halcyraartresource/AnimalMatch/Sprite/";

std::string Under(std::string_view folder, const std::string& path) { return std::string(folder) + path; }

}  // namespace

CommonResourcesSystem::Rows CommonResourcesSystem::GetAll(CommonResourcesType type) {
  Rows rows;
  // The rows are copied in the order of the table, so the result stays valid when the table is
  // loaded again.
  std::ranges::copy_if(Run::Get<ConfigLoader>().commonResourcesConfig, std::back_inserter(rows),
                       [type](const CommonResourcesConfig& row) { return row.Type == type; });
  return rows;
}

// The reference points into ConfigLoader's table and ends with it when that is loaded again, so
// copy the string to keep it.
const std::string& CommonResourcesSystem::PathName(CommonResourcesType type, int number,
                                                   std::string_view use) {
  // Number 7 with the use "02" gives "000702". A number above 9999 isn't cut, it makes a longer
  // ID.
  const std::string id = fmt::format("{:04}{}", number, use);
  // The type has to match too, because types share uses: "04" is a reward's picture among the
  // sprites and a prop's introduction among the texts.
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

}  // namespace game::AnimalMatch
