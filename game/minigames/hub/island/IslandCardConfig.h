// The albums of the cards: a season has several, and each of them some cards. What isn't there is null.
#pragma once
#include <vector>

#include "game/config/records/ItemConfig.h"
#include "game/config/records/ThemeCardConfig.h"

namespace game {

struct IslandCardConfig {
  // The season that runs now; an empty one when none does.
  static const ThemeInfo& GetCurMainThemeInfoConfig();
  // Albums, and seasons as often as they come round.
  static const std::vector<ThemeInfo>& GetIsLandThemeInfos();
  // The seasons that have begun, each once as it was last, the latest first.
  static std::vector<const ThemeInfo*> GetSeasonsSoFar();
  static const ThemeInfo* GetThemeInfo(int themeId);
  // The albums of a season, and the cards of an album, of which there are pictures.
  static std::vector<const ThemeInfo*> GetSubThemeInfosByThemeId(int themeId);
  static std::vector<const CardConfig*> GetCardConfigsByThemeId(int themeId);
  static const CardConfig* GetCardId(int cardId);
  static std::vector<ItemConf> GetRewardList(const ThemeInfo& theme);  // of its first stage
  // The albums beside that one in the present season, round and round.
  static const ThemeInfo& GetLeftConfig(const ThemeInfo& album) { return GetNeighbour(album, -1); }
  static const ThemeInfo& GetRightConfig(const ThemeInfo& album) { return GetNeighbour(album, 1); }

 private:
  static const ThemeInfo& GetNeighbour(const ThemeInfo& album, int step);
};

}  // namespace game
