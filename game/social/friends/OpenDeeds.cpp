#include "game/social/friends/OpenDeeds.h"

#include "game/config/language/LanguageHelper.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/friends/Intimacy.h"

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
  for (const Intimacy::Deed& deed : Intimacy::DeedsOfToday(userId))
    if (!deed.isDone && Has(deed.type, userId))
      return LanguageHelper::Format("friendship_today", Intimacy::NameOf(deed.type), deed.gain);
  return WhenNoneWaits(userId);
}

Phrase OpenDeeds::WhenNoneWaits(const std::string& userId) {
  const int byHelp =
      IsOpen(UnlockModuleType::OrderHelp) ? Intimacy::GainToday(SocialNotifyType::HelpOrder, userId) : 0;
  return byHelp > 0 ? LanguageHelper::Format("friendship_ask", byHelp)
                    : LanguageHelper::Format("friendship_tomorrow",
                                             Intimacy::NameOf(Intimacy::DeedOfDay(userId, 1)));
}

}  // namespace game
