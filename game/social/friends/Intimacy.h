// The levels of friendship. The server counts the points.
#pragma once
#include "game/config/records/SocialConfig.h"

namespace game {

struct Intimacy {
  // The deeds that bring points.
  static std::vector<int> NotifyInfoTypeList();

  static const std::vector<IntimacyConfigConfData>& GetIntimacyShowList();
  // At least 1.
  static int IntimacyMaxCount();
  // The first whose threshold isn't below the count, else the last. Null only when there are no levels.
  static const IntimacyConfigConfData* GetIntimacyConfByCount(int count);
  static const IntimacyConfigConfData* GetIntimacyConfByLevel(int level);
  // Of that level; Image::grey shows one that isn't reached.
  static std::string GetIntimacyIcon(const IntimacyConfigConfData* level) {
    return level ? level->intimacyName : "heart";
  }
};

}  // namespace game
