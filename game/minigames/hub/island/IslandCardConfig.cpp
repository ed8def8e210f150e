/*
 * Looks up card seasons and albums in the loaded configuration, afresh on each call. Both kinds
 * are rows of one list: a season names its albums by id, and an album names its cards. The
 * pointers handed out lead into those tables, so nobody may keep them longer than the
 * configuration lives.
 */
#include "game/minigames/hub/island/IslandCardConfig.h"

#include "game/art/icons/IconNames.h"
#include "game/config/ConfigModule.h"

#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

const NewConfigTable& Config() { return GameManager::ConfigModule().newConfigTable; }

}  // namespace

const std::vector<ThemeInfo>& IslandCardConfig::GetIsLandThemeInfos() {
  return Config().themeCardConfig->themeInfos;
}

const ThemeInfo& IslandCardConfig::GetCurMainThemeInfoConfig() {
  static const ThemeInfo none;
  const int now = DateUtil::NewDate();
  for (const ThemeInfo& theme : GetIsLandThemeInfos()) {
    // Both ends are excluded, and where two seasons overlap the one listed first wins.
    if (theme.themeType == ThemeType::Main && theme.startTime < now && now < theme.endTime) return theme;
  }
  return none;
}

std::vector<const ThemeInfo*> IslandCardConfig::GetSeasonsSoFar() {
  std::vector<const ThemeInfo*> seasons;
  const std::vector<ThemeInfo>& all = GetIsLandThemeInfos();
  // Going backwards meets the last run of a season first, and the count then drops its earlier
  // runs: begun rows 1, 2, 1 give the last 1, then 2.
  for (auto theme = all.rbegin(); theme != all.rend(); ++theme) {
    if (theme->themeType == ThemeType::Main && theme->startTime < DateUtil::NewDate() &&
        std::ranges::count(seasons, theme->themeId, &ThemeInfo::themeId) == 0)
      seasons.push_back(&*theme);
  }
  return seasons;
}

const ThemeInfo* IslandCardConfig::GetThemeInfo(int themeId) {
  return FindRow(GetIsLandThemeInfos(), &ThemeInfo::themeId, themeId);
}

std::vector<const ThemeInfo*> IslandCardConfig::GetSubThemeInfosByThemeId(int themeId) {
  std::vector<const ThemeInfo*> albums;
  const ThemeInfo* season = GetThemeInfo(themeId);
  if (!season) return albums;
  for (const int id : season->subThemeId) {
    const ThemeInfo* album = GetThemeInfo(id);
    // An id without a row or without a picture is passed over, so stepping between neighbours
    // can't land on it either.
    if (album && HasIcon(album->IconPath())) albums.push_back(album);
  }
  return albums;
}

std::vector<const CardConfig*> IslandCardConfig::GetCardConfigsByThemeId(int themeId) {
  std::vector<const CardConfig*> cards;
  const ThemeInfo* album = GetThemeInfo(themeId);
  if (!album) return cards;
  for (const int id : album->cardIds) {
    const CardConfig* card = GetCardId(id);
    if (card && HasIcon(card->IconPath())) cards.push_back(card);
  }
  return cards;
}

const CardConfig* IslandCardConfig::GetCardId(int cardId) {
  return FindRow(Config().itemConfigData->cardInfo, &CardConfig::id, cardId);
}

std::vector<ItemConf> IslandCardConfig::GetRewardList(const ThemeInfo& theme) {
  return theme.rewardList.empty() ? std::vector<ItemConf>() : theme.rewardList.front().rewardList;
}

const ThemeInfo& IslandCardConfig::GetNeighbour(const ThemeInfo& album, int step) {
  static const ThemeInfo none;
  const std::vector<const ThemeInfo*> all = GetSubThemeInfosByThemeId(GetCurMainThemeInfoConfig().themeId);
  if (all.empty()) return none;
  const auto found = std::ranges::find(all, album.themeId, &ThemeInfo::themeId);
  const auto count = std::ssize(all);
  // An album that isn't in the list has the last one to its left and the first one to its right.
  if (found == all.end()) return step < 0 ? *all.back() : *all.front();
  // Adding the count keeps the index from going negative: among 5 albums, a step of -1 from the
  // first gives (0 - 1 + 5) % 5 = 4, and a step of 1 from the last gives 0.
  return *all[size_t((found - all.begin() + step + count) % count)];
}

}  // namespace game
