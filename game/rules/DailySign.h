// The calendar of the daily sign-in: pages of seven days, which begin again after the last.
#pragma once
#include <span>

#include "game/config/records/ActivityConfig.h"
#include "game/rules/Worth.h"

namespace game {

constexpr int kDaysOfSignPage = 7;

// `signId` counts a player's pages from 1, without end. Empty when the configuration lacks that page.
inline std::span<const SignInConfigData> DaysOfSignPage(const DailySign& calendar, int signId) {
  if (signId < 1 || calendar.detailList.empty()) return {};
  const int group = (signId - 1) % int(calendar.detailList.size()) + 1;
  for (const SignGroup& page : calendar.detailList) {
    if (page.group == group) return page.detail.rewardConfig;
  }
  return {};
}

// For a player of that level.
inline std::vector<ItemConf> RewardsOfSignDay(const DailySign& calendar, int signId, int signDay, int level) {
  for (const SignInConfigData& day : DaysOfSignPage(calendar, signId)) {
    if (day.dayIndex == signDay) return WorthAt(level, day.rewardsList);
  }
  return {};
}

}  // namespace game
