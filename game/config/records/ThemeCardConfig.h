// "theme_card_config": the seasons of the card album.
#pragma once
#include "game/config/records/ActivityConfig.h"
#include "game/config/records/ConfigRows.h"

namespace game {

enum class ThemeType { Main = 1, Sub };
struct ThemeInfo {
  int themeId = 0;
  int64_t startTime = 0, endTime = 0;  // Unix seconds, both without
  ThemeType themeType = ThemeType::Main;
  std::vector<int> subThemeId;
  std::vector<int> cardIds;
  std::vector<ProgStages> rewardList;  // the first is for the whole theme
  std::string IconPath() const { return fmt::format("ThemeInfoPath_{}", themeId); }
  FIELDS(themeId, startTime, endTime, themeType, subThemeId, cardIds, rewardList)
};

struct ThemeCardConfig {
  std::vector<ThemeInfo> themeInfos;
  FIELDS(themeInfos)
  void Init() {}
};

}  // namespace game
