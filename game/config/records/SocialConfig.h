// "social_config": the levels of friendship, and what friends reach on one day.
#pragma once
#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConf.h"

namespace game {

struct IntimacyConfigConfData {
  int level = 0;
  int intimacy = 0;  // the most points of this level; the last level has no end
  std::string intimacyName;
  std::vector<ItemConf> rewards;  // for both friends, once they have these points
  int presents = 1;               // from then on theirs hold so many times as much
  FIELDS(level, intimacy, intimacyName, rewards, presents)

  // What the two build together until then: the last reward. 0 when there is none.
  int Present() const { return rewards.empty() ? 0 : rewards.back().id; }
};

// For two friends who have each brought so many points on one day.
struct GoalOfDayConfData {
  int points = 0;
  std::vector<ItemConf> items;  // for both
  FIELDS(points, items)
};

struct SocialConfig {
  std::vector<IntimacyConfigConfData> intimacyShowList;  // ascending
  std::vector<GoalOfDayConfData> goalsOfDay;             // so are these
  FIELDS(intimacyShowList, goalsOfDay)
  void Init() {}
};

}  // namespace game
