#include "game/social/friends/Intimacy.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/SocialConfig.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"

namespace game {

std::vector<int> Intimacy::NotifyInfoTypeList() {
  return {int(SocialNotifyType::BuyItem), int(SocialNotifyType::SendGift), int(SocialNotifyType::HelpOrder)};
}

const std::vector<IntimacyConfigConfData>& Intimacy::GetIntimacyShowList() {
  return GameManager::ConfigModule().newConfigTable.socialConfig->intimacyShowList;
}

int Intimacy::IntimacyMaxCount() {
  int most = 1;
  for (const IntimacyConfigConfData& level : GetIntimacyShowList()) most = std::max(most, level.intimacy);
  return most;
}

const IntimacyConfigConfData* Intimacy::GetIntimacyConfByCount(int count) {
  for (const IntimacyConfigConfData& level : GetIntimacyShowList())
    if (level.intimacy >= count) return &level;
  return GetIntimacyShowList().empty() ? nullptr : &GetIntimacyShowList().back();
}

const IntimacyConfigConfData* Intimacy::GetIntimacyConfByLevel(int level) {
  return FindRow(GetIntimacyShowList(), &IntimacyConfigConfData::level, level);
}

}  // namespace game
