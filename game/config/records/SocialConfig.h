// "social_config": the levels of friendship.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct IntimacyConfigConfData {
  int level = 0;
  int intimacy = 0;  // the most points of this level; the last level has no end
  std::string intimacyName;
  FIELDS(level, intimacy, intimacyName)
};

struct SocialConfig {
  std::vector<IntimacyConfigConfData> intimacyShowList;  // ascending
  FIELDS(intimacyShowList)
  void Init() {}
};

}  // namespace game
