/*
 * Works out which friendship deeds are possible with a given friend right now, takes the player to
 * the chosen one, and words the hint for today or tomorrow. Has judges by what is in sight while
 * the player visits that friend, and otherwise mostly by what the server has told. Best passes the
 * day's deeds through Has, and Today names the result or falls back on Tomorrow. LeadTo begins a
 * deed on the spot where it can, or hands it to GoAndBegin, which travels first and then calls
 * Begin.
 */
#include "game/social/friends/OpenDeeds.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/SocialConfig.h"
#include "game/guild/SocializePanel.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/rules/Friendship.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/visit/FriendUI.h"
#include "game/social/visit/Islander.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/tasks/TaskTargets.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

using enum SocialNotifyType;

bool IsVisited(const std::string& userId) {
  return IsVisiting() && GameManager::VisitHomeModule().visitPersonInfo.userid() == userId;
}
// On whatever island.
bool IsWithPlayer(const std::string& userId) {
  // While the player visits a third person this is false, even if the friend is around there too.
  // Islander is asked only at home.
  return IsVisited(userId) || (!IsVisiting() && Islander::IsHere(userId));
}

bool IsRaccoonHere(const std::string& userId) { return IsWithPlayer(userId) && CropThieves().ThiefInSight(); }

// One that the friend has sent to the player's own island.
PeopleNews Raccoon(const std::string& userId) {
  // The text has to match an entry of PeopleNews::Kinds(), because the result is dereferenced
  // right away.
  const auto kind = std::ranges::find(PeopleNews::Kinds(), "Received_thief_from", &PeopleNews::Kind::text);
  return {&*kind, GameManager::FriendsDataManager().GetUserInfoEx(userId).userinfo()};
}

void Begin(SocialNotifyType deed, const std::string& userId) {
  if (deed == LikeFarm) Run::Get<TheUI>().GetPanel<FriendUI>()->Like();
  if (deed == SitTogether) {
    // What they have just finished appears once the player looks there, and they sit down by themselves.
    const ws::UserInfo& theirFriend = GameManager::FriendsDataManager().GetUserInfoEx(userId).userinfo();
    // Something finished takes precedence, and then no seat is tapped.
    if (const auto way = FriendsSite::WayToFinished(theirFriend)) return way();
    TaskTargets::ShowAndTap(FriendsSite::SeatWith(userId));
  }
  // For the remaining deeds the arrival is enough: GoAndBegin has already picked the visit mode
  // that suits them.
  if (deed != ChaseTogether) return;
  const CropStealingNpc* thief = CropThieves().ThiefInSight();
  // The thief may be missing on arrival, since Has may have relied on the friend's `hunts` flag
  // from the cache. Then a toast is all that happens.
  thief ? CropStealingModule::FocusCropStealingBubbleMove(*thief->object) : Toast("friendship_raccoon_soon");
}

// The id is taken by value because the coroutine goes on after its caller has returned.
Task<> GoAndBegin(SocialNotifyType deed, std::string userId) {
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  const VisitMode mode = deed == BuyItem     ? VisitMode::Trading
                         : deed == HelpOrder ? VisitMode::TradingPostHelp
                                             : VisitMode::Friend;
  visit.CallOnPerson(GameManager::FriendsDataManager().GetUserInfoEx(userId).userinfo(), mode);
  co_await visit.Arrival();
  // The player may have ended up elsewhere during the wait, and Begin acts on whatever island is
  // in sight.
  if (IsVisited(userId)) Begin(deed, userId);
}

}  // namespace

bool OpenDeeds::Has(SocialNotifyType deed, const std::string& userId) {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  switch (deed) {
    case VisitFarm:
      return !IsVisited(userId);
    case SendGift:
      // A gift needs a real friend who is no system friend, has not reached their gift limit, and
      // a player with gifts left to send.
      return friends.IsFriendById(userId) && !friends.CheckSystemFriend(UserNumber(userId)) &&
             !friends.GetFriendItemDataById(userId).SendLimitGift &&
             GameManager::SendGiftModule().FriendGiftCounts > 0;
    case HelpOrder: {
      const OrderHelpModule& orders = GameManager::OrderHelpModule();
      // On the friend's island the plane and train orders themselves are checked. From elsewhere
      // the server's flag has to do, and the feature must be open to the player.
      return IsVisited(userId)
                 ? orders.IsHelpWanted(OrderType::Plane) || orders.IsHelpWanted(OrderType::Train)
                 : IsOpen(UnlockModuleType::OrderHelp) && friends.GetUserInfoEx(userId).orderishelp();
    }
    case BuyItem:
      // The count serves as a yes or no: a single purchasable offer is enough.
      return IsVisited(userId)
                 ? std::ranges::count(GameManager::TradeModule().GetTradingOtherData(),
                                      OtherTradingItemState::Purchasable, &TradingOtherData::state)
                 : friends.GetExDataByFriendId(userId).sells;
    case DriveAwayThief:
      // This raccoon is on the player's own island, so it doesn't matter whether the friend is
      // being visited.
      return Raccoon(userId).IsWaiting();
    case ChaseTogether:
      // Once the player is on the friend's island, only a thief in sight counts. The `hunts` flag
      // is not consulted there, as it may be out of date.
      return IsRaccoonHere(userId) || (!IsVisited(userId) && friends.GetExDataByFriendId(userId).hunts);
    default:
      return true;
  }
}

Phrase OpenDeeds::WhyNot(SocialNotifyType deed) {
  // The deed must have an entry in the feed, which also ends the language key: an entry "x" gives
  // "friendship_no_x".
  return LanguageHelper::Text(fmt::format("friendship_no_{}", PeopleNews::InFeed(int(deed))->entry));
}

void OpenDeeds::LeadTo(SocialNotifyType deed, const std::string& userId) {
  // Returns before the dialogs are closed, so giving a present leaves the player where they are.
  if (deed == SendGift) return GameManager::FriendsDataManager().GiveGift(userId);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // Only sitting and chasing can begin without a trip. Liking goes through GoAndBegin even if the
  // player is already there.
  const bool isHere =
      deed == SitTogether ? IsWithPlayer(userId) : deed == ChaseTogether && IsRaccoonHere(userId);
  if (deed == ProductHelpNotice)
    SocializePanel::Open(SocialPanelTabType::ClanPage);
  else if (deed == DriveAwayThief)
    Raccoon(userId).Follow();
  else if (isHere)
    Begin(deed, userId);
  else
    Forget(GoAndBegin(deed, userId));
}

std::optional<Intimacy::Deed> OpenDeeds::Best(const std::string& userId) {
  if (!Intimacy::NextGoal(Intimacy::Today(userId))) return {};
  // The first match wins, so the order in which Intimacy::DeedsOfToday lists the deeds decides
  // between several possible ones.
  for (const Intimacy::Deed& deed : Intimacy::DeedsOfToday(userId))
    if (!deed.isDone && deed.gain > 0 && Has(deed.type, userId)) return deed;
  return {};
}

Phrase OpenDeeds::Today(const std::string& userId) {
  if (const auto best = Best(userId))
    return LanguageHelper::Format("friendship_today", Intimacy::NameOf(best->type));
  // Best is also empty when goals remain but no deed is possible now. Only in that case are the
  // two told to ask each other.
  if (!Intimacy::NextGoal(Intimacy::Today(userId))) return Tomorrow(userId);
  return IsOpen(FeatureFor(HelpOrder)) ? LanguageHelper::Text("friendship_ask") : Tomorrow(userId);
}

Phrase OpenDeeds::Tomorrow(const std::string& userId) {
  if (!FriendDB::IsFriend(userId)) return {};
  const SocialNotifyType best = Intimacy::DeedOfDay(userId, 1);
  // What both bring on a good day.
  const auto& goals = GameManager::ConfigModule().newConfigTable.socialConfig->goalsOfDay;
  // Twice the points of the last goal, as each of the two can earn them. The check for an empty
  // list must come before back().
  const int byBoth = goals.empty() ? 0 : 2 * goals.back().points;
  const int count = GameManager::FriendsDataManager().GetIntimacyByFriendId(userId);
  const Intimacy::Way way = Intimacy::WayAt(count, userId);
  const IntimacyConfigConfData* next = way.Next();
  // With 150 now, a last goal of 30 points and the next heart at 200, 150 + 60 reaches 210 and the
  // present is announced. At 130 it would be 190, and tomorrow's deed is named instead.
  if (next && !way.mayChoose && count + byBoth >= next->intimacy)
    return LanguageHelper::Format("friendship_ready", ItemInfo::GetNameByUnitId(next->Present()));
  if (!IsOpen(FeatureFor(best))) return {};
  return LanguageHelper::Format("friendship_tomorrow", Intimacy::NameOf(best));
}

}  // namespace game
