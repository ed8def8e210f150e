#include "game/social/friends/OpenDeeds.h"

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/SocialConfig.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/rules/Friendship.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/friends/Intimacy.h"
#include "game/socialsdk/friends/FriendDB.h"

namespace game {

bool OpenDeeds::Has(SocialNotifyType deed, const std::string& userId) {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  switch (deed) {
    case SocialNotifyType::VisitFarm:
    case SocialNotifyType::LikeFarm:
      return true;
    case SocialNotifyType::SendGift:
      return friends.IsFriendById(userId) && !friends.CheckSystemFriend(UserNumber(userId)) &&
             !friends.GetFriendItemDataById(userId).SendLimitGift &&
             GameManager::SendGiftModule().FriendGiftCounts > 0;
    case SocialNotifyType::HelpOrder:
      return IsOpen(UnlockModuleType::OrderHelp) && friends.GetUserInfoEx(userId).orderishelp();
    default:
      return false;
  }
}

Phrase OpenDeeds::Best(const std::string& userId) {
  if (!Intimacy::NextGoal(Intimacy::Today(userId))) return Tomorrow(userId);
  const std::vector<Intimacy::Deed> today = Intimacy::DeedsOfToday(userId);
  for (const Intimacy::Deed& deed : today)
    if (!deed.isDone && Has(deed.type, userId))
      return LanguageHelper::Format("friendship_today", Intimacy::NameOf(deed.type), deed.gain);
  const auto help = std::ranges::find(today, SocialNotifyType::HelpOrder, &Intimacy::Deed::type);
  return help != today.end() && help->gain > 0 ? LanguageHelper::Format("friendship_ask", help->gain)
                                               : Tomorrow(userId);
}

Phrase OpenDeeds::Tomorrow(const std::string& userId) {
  if (!FriendDB::IsFriend(userId)) return {};
  const SocialNotifyType best = Intimacy::DeedOfDay(userId, 1);
  // What both bring on a good day.
  const auto& goals = GameManager::ConfigModule().newConfigTable.socialConfig->goalsOfDay;
  const int byBoth = goals.empty() ? 0 : 2 * goals.back().points;
  const int count = GameManager::FriendsDataManager().GetIntimacyByFriendId(userId);
  const Intimacy::Way way = Intimacy::WayAt(count, userId);
  const IntimacyConfigConfData* next = way.Next();
  if (next && !way.mayChoose && count + byBoth >= next->intimacy)
    return LanguageHelper::Format("friendship_ready", ItemInfo::GetNameByUnitId(next->Present()));
  if (!IsOpen(FeatureFor(best))) return {};
  const int gain =
      FriendshipFor(best, Intimacy::MyNumber(), UserNumber(userId), DateUtil::NewDate() + kFriendshipDay, 0);
  return LanguageHelper::Format("friendship_tomorrow", Intimacy::NameOf(best), gain);
}

}  // namespace game
