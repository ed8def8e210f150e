// The pictures, models, sounds and texts of animal tiles, which its tables know by their numbers. All
// of these throw std::runtime_error for a number that has none.
#pragma once
#include "engine/core/Phrase.h"
#include "game/minigames/tilematch/config/MatchRecords.h"

namespace game::AnimalMatch {

struct CommonResourcesSystem {
  using Rows = std::vector<CommonResourcesConfig>;
  static Rows GetAllSpriteInfo() { return GetAll(CommonResourcesType::Sprite); }
  static Rows GetAllGameObjectInfo() { return GetAll(CommonResourcesType::GameObject); }
  static Rows GetAllSoundsInfo() { return GetAll(CommonResourcesType::Sounds); }
  static Rows GetAllTextInfo() { return GetAll(CommonResourcesType::Text); }
  static Rows GetAllVideoInfo() { return GetAll(CommonResourcesType::Video); }
  static Rows GetAll(CommonResourcesType type);
  static const std::string& PathName(CommonResourcesType type, int number, std::string_view use);
};
struct SoundsResouceController {
  static std::string GetSoundsInfo(int sound);
};
enum class BoardType { Normal, Revive };  // slots of the row
struct ChessBoardController {
  static std::string GetBoardPrefab(BoardType slot);
};
struct RewardImgControler {
  static std::string GetRewardImageInfo(int reward);
  static std::string GetPropsImageInfo(int prop);
};
// Texts of the lessons, and what props are called and do.
struct GuideTextController {
  static Phrase GetTexInfo(int entry);
  static Phrase GetPropsTitle(int prop);
  static Phrase GetPropsIntroduction(int prop);
};

}  // namespace game::AnimalMatch
