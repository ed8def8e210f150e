/*
 * Turns the configured hearts, the friends' point counts and the day's record into what the
 * screens show about one friendship. WayAt splits the hearts at a count into those reached and
 * those ahead, and the texts about what comes next build on it. For the day, a deed is tried out
 * on a copy of the record, and the difference tells what it would bring. Nothing is kept here
 * between calls: counts and days are read anew from the managers. So whoever celebrates a change
 * must have noted the old value before the new one arrived.
 */
#include "game/social/friends/Intimacy.h"

#include <ranges>

#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/SocialConfig.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/items/ItemCells.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/Game.h"
#include "game/rules/Friendship.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/OpenDeeds.h"
#include "game/social/visit/Islander.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/general/Celebration.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// The last heart that was filled meanwhile. Null when none was.
const IntimacyConfigConfData* FilledBetween(int before, int after) {
  // Goes from the last row back, so that one leap over several hearts reports the highest. With
  // hearts at 10, 20 and 30, going from 10 to 30 gives that at 30. The one at 10 doesn't count
  // again, as the count before must lie below the threshold.
  for (const IntimacyConfigConfData& level : std::views::reverse(Intimacy::GetIntimacyShowList()))
    if (before < level.intimacy && level.intimacy <= after) return &level;
  return nullptr;
}

// What the player has done for them today, and what that would be with one more deed.
FriendlyDay MyDay(const std::string& userId) {
  return GameManager::SocialRecordModule().DayOf(Run::Get<GameManager>().MyUserId(), userId);
}
FriendlyDay With(const FriendlyDay& day, SocialNotifyType deed, const std::string& userId,
                 std::optional<int> inGoods = {}) {
  // The day passed in stays as it is. Callers compare it with the one returned to see what the
  // deed would add.
  return day.With(deed, Intimacy::MyNumber(), UserNumber(userId), DateUtil::NewDate(), inGoods);
}

}  // namespace

int Intimacy::MyNumber() { return UserNumber(Run::Get<GameManager>().MyUserId()); }

// Serves both as the filter sent with a request for the record and as the check on what comes
// back, so the two agree on which deeds belong to a friendship.
std::vector<int> Intimacy::NotifyInfoTypeList() {
  std::vector<int> types;
  for (const PeopleNews::Kind& kind : PeopleNews::Kinds())
    if (FriendshipFor(kind.type).points > 0) types.push_back(int(kind.type));
  return types;
}

const std::vector<IntimacyConfigConfData>& Intimacy::GetIntimacyShowList() {
  return GameManager::ConfigModule().newConfigTable.socialConfig->intimacyShowList;
}

// These are copies, with the presents that the two have settled on. A pointer to a row lasts only
// as long as the vector that the caller holds.
std::vector<IntimacyConfigConfData> Intimacy::HeartsWith(const std::string& userId) {
  return GameManager::FriendsDataManager().PlanWith(userId).Of(GetIntimacyShowList());
}

// Starts at 1, so that an empty table still gives a bar some length. It compares all rows and
// needs no order among them.
int Intimacy::IntimacyMaxCount() {
  int most = 1;
  for (const IntimacyConfigConfData& level : GetIntimacyShowList()) most = std::max(most, level.intimacy);
  return most;
}

// Counts on rows that rise by threshold. With hearts at 10 and 30, a count of 10 gives the first,
// 11 the second, and 31 the second too, as the last there is.
const IntimacyConfigConfData* Intimacy::GetIntimacyConfByCount(int count) {
  for (const IntimacyConfigConfData& level : GetIntimacyShowList())
    if (level.intimacy >= count) return &level;
  return GetIntimacyShowList().empty() ? nullptr : &GetIntimacyShowList().back();
}

const IntimacyConfigConfData* Intimacy::GetIntimacyConfByLevel(int level) {
  return FindRow(GetIntimacyShowList(), &IntimacyConfigConfData::level, level);
}

Intimacy::Way Intimacy::WayAt(int count, const std::string& userId) {
  Way way;
  // A heart is reached as soon as the count equals its threshold. With hearts at 10, 30 and 60, a
  // count of 30 leaves that at 30 as the last and only that at 60 ahead. The cast gives both
  // branches the type void, which push_back has.
  for (const IntimacyConfigConfData& level : HeartsWith(userId))
    level.intimacy <= count ? void(way.last = level) : way.ahead.push_back(level);
  // There is a choice once a heart is reached, two or more lie ahead, and the plan doesn't cover
  // the next one yet: if that has level 3, a plan up to 2 leaves it open and one up to 3 settles
  // it. The size is checked before front(), which needs a row.
  way.mayChoose = way.last && way.ahead.size() > 1 &&
                  GameManager::FriendsDataManager().PlanWith(userId).heart < way.ahead.front().level;
  return way;
}

Phrase Intimacy::TextFor(int gain, const std::string& userId) {
  const Way way = WayAt(GameManager::FriendsDataManager().GetIntimacyByFriendId(userId), userId);
  const IntimacyConfigConfData* next = way.Next();
  return next && !way.mayChoose
             ? LanguageHelper::Format("friends_site_gain", gain, ItemInfo::GetNameByUnitId(next->Present()))
             : Phrase(fmt::format("+{}", gain));
}

Phrase Intimacy::PresentOf(const IntimacyConfigConfData& level) {
  const Phrase goods = ListOf(WorthAt(GameManager::PlayerData().Level(), level.rewards));
  // The number of presents is named only where it grows. The first heart has none before it and is
  // measured against 1.
  const auto* before = GetIntimacyConfByLevel(level.level - 1);
  if (level.presents <= (before ? before->presents : 1)) return goods;
  return LanguageHelper::Format("intimacy_presents", goods, level.presents);
}

Phrase Intimacy::GiverOf(int item) {
  const FriendsDataManager& friends = GameManager::FriendsDataManager();
  const auto& levels = GetIntimacyShowList();
  const auto heart = std::ranges::find_if(levels, [item](const IntimacyConfigConfData& level) {
    return std::ranges::count(level.rewards, item, &ItemConf::id) > 0;
  });
  if (heart == levels.end() || IsVisiting()) return {};  // the host has it from a friend of their own
  // A friend must reach the heart and be strictly closer than the best so far, so among equals the
  // first one met stays. With a heart at 30 and friends at 45, 45 and 20, the first raises the bar
  // to 46 and nobody else passes.
  const ws::UserInfoEx* closest = nullptr;
  for (const auto& [id, card] : friends.UserInfoDic)
    if (card.intimacycount() >= std::max(heart->intimacy, closest ? closest->intimacycount() + 1 : 0) &&
        friends.IsFriendById(id))
      closest = &card;
  return closest ? Phrase(NicknameOf(closest->userinfo())) : Phrase();
}

// The card must hold the new count already, while the caller supplies the one from before.
void Intimacy::CelebrateHeart(int countBefore, const ws::UserInfoEx& theirFriend) {
  if (const auto* level = FilledBetween(countBefore, theirFriend.intimacycount()))
    Celebration::Announce({.text = LanguageHelper::Format("closer_title", theirFriend.userinfo().nickname()) +
                                   "\n" + LanguageHelper::Text("mail_present"),
                           .picture = GetIntimacyIcon(level),
                           .size = Celebration::SizeOf(Celebration::Deed::Friendship)});
}

Phrase Intimacy::NextHeart(int count, const std::string& userId) {
  // Next() points into this local, which must therefore live as long as the pointer is used.
  const Way way = WayAt(count, userId);
  const IntimacyConfigConfData* next = way.Next();
  return next ? LanguageHelper::Format("intimacy_next", LanguageHelper::Text(next->intimacyName),
                                       next->intimacy, PresentOf(*next))
              : Phrase();
}

GoodDay Intimacy::Today(const std::string& userId) {
  // The first id picks whose deeds are counted; the second is the friend's for both halves.
  const auto points = [&](const std::string& by) {
    return GameManager::SocialRecordModule().DayOf(by, userId).Points();
  };
  return {points(Run::Get<GameManager>().MyUserId()), points(userId)};
}

const GoalOfDayConfData* Intimacy::NextGoal(const GoodDay& day) {
  const auto& goals = GameManager::ConfigModule().newConfigTable.socialConfig->goalsOfDay;
  const auto next = day.Next(goals);
  return next == goals.end() ? nullptr : &*next;
}

void Intimacy::CelebrateDay(const GoodDay& before, const std::string& userId) {
  const GoalOfDayConfData* next = NextGoal(Today(userId));
  // Both point into the same config table, so equal pointers mean that no goal was passed. This
  // also holds when both are null, after the last goal.
  if (next == NextGoal(before)) return;
  const Phrase name = NicknameOf(GameManager::FriendsDataManager().GetUserInfoEx(userId).userinfo());
  Celebration::Announce(
      {.text = LanguageHelper::Format("together_title", name) + "\n" + LanguageHelper::Text("mail_present") +
               "\n" +
               (next ? LanguageHelper::Format("together_next", next->points) : OpenDeeds::Tomorrow(userId)),
       .picture = "gift",
       .size = Celebration::SizeOf(Celebration::Deed::Friendship)});
}

void Intimacy::TellDeed(const std::string& userId, Phrase deed, bool onlyIfCloser) {
  if (!onlyIfCloser) Islander::Thank(userId);
  FriendsDataManager& friends = GameManager::FriendsDataManager();
  // The count and the day's points are captured now, before the server is asked. Read when the
  // answer comes, they would hold the deed already and the gain would be 0.
  const auto tell = [=, before = friends.GetIntimacyByFriendId(userId), today = MyDay(userId).Points()] {
    // Fetches the manager again, since using the reference from outside would make the lambda copy
    // the whole object.
    const int after = GameManager::FriendsDataManager().GetIntimacyByFriendId(userId), gain = after - before;
    // Without a gain, the deed is still told unless the caller wanted it only if closer.
    if ((gain <= 0 && onlyIfCloser) || FilledBetween(before, after)) return;  // a heart speaks for itself
    const bool isFull = today + gain >= FriendlyDay::kMost;
    EventTipMessage::ShowTipMessage(
        deed + (isFull     ? LanguageHelper::Format("friendship_gain_last", gain, FriendlyDay::kMost)
                : gain > 0 ? LanguageHelper::Format("friendship_gain", gain)
                           : Phrase()));
  };
  // The trigger is set before the query goes out, so that it is there for the answer.
  friends.AddUserInfoTrigger(tell, userId);
  friends.QueryUserInfosForType({userId}, QueryUserInfoType::friendInfo);
}

void Intimacy::TellHelper(const std::vector<ItemConf>& reward, const std::string& userId) {
  TellDeed(userId, LanguageHelper::Format("help_brought", ListOf(reward)));
}

SocialNotifyType Intimacy::DeedOfDay(const std::string& userId, int inDays) {
  // The namespace is needed: the member of the same name hides the free function.
  return game::DeedOfDay(MyNumber(), UserNumber(userId), DateUtil::NewDate() + inDays * kFriendshipDay);
}

Phrase Intimacy::NameOf(SocialNotifyType deed) {
  const PeopleNews::Kind* kind = PeopleNews::InFeed(int(deed));
  return kind ? LanguageHelper::Text(fmt::format("friendship_{}", kind->entry)) : Phrase();
}

std::vector<Intimacy::Deed> Intimacy::DeedsOfToday(const std::string& userId) {
  const std::optional<LocalGroup> clan = ClanHandler::GetLocalClan();
  // Without a clan the first half fails, and its id isn't touched.
  const bool isInClan = clan && GroupDB::GetGroupMemberInfo(clan->groupID, userId);
  const bool hasSeat = FriendsSite::HasSeat(userId);
  std::vector<Deed> deeds;
  // Leaves out what can't be done with this friend: kinds without an entry have no name to show,
  // product help needs them in the player's clan, and sitting together needs something built.
  for (const PeopleNews::Kind& kind : PeopleNews::Kinds())
    if (!kind.entry.empty() && FriendshipFor(kind.type).points > 0 && IsOpen(FeatureFor(kind.type)) &&
        (isInClan || kind.type != SocialNotifyType::ProductHelpNotice) &&
        (hasSeat || kind.type != SocialNotifyType::SitTogether))
      deeds.push_back({.type = kind.type, .icon = kind.icon, .isOfDay = kind.type == DeedOfDay(userId)});
  const SocialRecordModule& record = GameManager::SocialRecordModule();
  const FriendlyDay today = MyDay(userId);
  for (Deed& deed : deeds) {
    // Measured from an empty day, this is the usual gain whatever was done today. Whether it is
    // done is measured from the real day: a deed that adds no more work is. Likes and presents
    // have a record of their own besides.
    deed.gain = With({}, deed.type, userId).Points();
    // A present counts once the server has it.
    deed.isDone = With(today, deed.type, userId).work == today.work ||
                  (deed.type == SocialNotifyType::LikeFarm && record.HasLiked(userId)) ||
                  (deed.type == SocialNotifyType::SendGift &&
                   GameManager::FriendsDataManager().GetFriendItemDataById(userId).SendLimitGift);
  }
  // Sorts by the usual gain before a full day sets some to 0, or else what is still undone would
  // sink to the end. Equal gains keep the order of the kinds.
  std::ranges::stable_sort(deeds, std::greater(), &Deed::gain);
  if (today.Points() == FriendlyDay::kMost)
    for (Deed& deed : deeds)
      if (!deed.isDone) deed.gain = 0, deed.isOfDay = false;
  return deeds;
}

int Intimacy::GainBy(SocialNotifyType deed, const std::string& userId, const std::vector<ItemConf>& goods) {
  if (!FriendDB::IsFriend(userId)) return 0;
  // Stays empty without goods, which asks for the usual work of such a deed.
  std::optional<int> inGoods;
  if (!goods.empty()) {
    int coins = 0;
    for (const ItemConf& one : goods) coins += ItemInfo::GetSellPrice(one.id) * one.num;
    // The worth is weighed at the friend's level, not the player's. Three pieces at 20 coins and
    // two at 50 come in as 160.
    inGoods = WorkInGoods(GameManager::FriendsDataManager().GetUserInfoEx(userId).userinfo().level(), coins);
  }
  const FriendlyDay today = MyDay(userId);
  // Taken from the real day, so it tells what the deed still adds now, unlike the usual gain in
  // DeedsOfToday.
  return With(today, deed, userId, inGoods).Points() - today.Points();
}

}  // namespace game
