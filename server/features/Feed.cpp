/*
 * Records what players do to each other and turns deeds between friends into points, hearts and
 * presents by mail. Notify() is the way in: it builds an entry, lets Weigh() measure it against
 * the pair's other deeds of that day, adds it to the receiver's feed and pushes it. If it counts,
 * GrowCloser() also stores a copy among the deeds of the pair and raises their Intimacy. Feeds lie
 * with their player, while deeds, intimacy and building plans of two friends lie in the world
 * under the key from PairOf(). Weighing has to come before storing, or a deed would be measured
 * against itself.
 */
#include "server/features/Feed.h"

#include <ranges>

#include "game/protocol/Bounds.h"
#include "game/protocol/Game.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/Friendship.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Mail.h"
#include "server/features/Market.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"
#include "server/social/Traces.h"
#include "server/social/Users.h"

namespace server {
namespace {

using game::FriendlyDay;
using game::JointPlan;
using game::SocialNotifyType;
using Entry = ws::SocialNotifyInfo;

constexpr int kNewsKept = 500;  // entries of one list
constexpr int kLargestPage = 100;

// One mark serves the whole feed: an entry is read if its id isn't above it. This works because
// Append() gives rising ids.
struct FeedMark {
  int64_t readUpTo = 0;
  FIELDS(readUpTo)
};

// The hearts are stored and not worked out from the points, so that each present is sent once even
// if the sheet's thresholds move.
struct Intimacy {
  int points = 0;
  int hearts = 0;  // whose presents both have had
  FIELDS(points, hearts)
};

// The smaller id comes first, so 7 and 3 give "3-7" whoever asks. Stored rows are found by this
// text; another format would lose them.
std::string PairOf(int one, int other) {
  return fmt::format("{}-{}", std::min(one, other), std::max(one, other));
}

// Raccoons steal, are driven away and get into traps while the players are elsewhere.
bool IsByRaccoon(SocialNotifyType type) {
  using enum SocialNotifyType;
  return type == StealCrop || type == DriveAwayThief || type == TriggerOthersTrap || type == TriggerSelfTrap;
}

// Gives the entry its id.
void Append(Table<Entry> list, Entry& entry) {
  // Ids rise by one and the oldest entries go: with id 620 what is up to 120 is erased. The id is
  // also written into the caller's entry, which is how the push in Notify() gets it.
  entry.set_id(int(list.Last() + 1));
  list.Put(entry.id(), entry);
  list.EraseUpTo(entry.id() - kNewsKept);
}

// What that player has done on the day of the deed.
FriendlyDay DayOf(const Entry& deed, const Table<Entry>& list, int player) {
  // Goes by the time of the deed and not by the present, so one that is reported late is weighed
  // within its own day.
  return FriendlyDay::Of(list.Read({.backwards = true}) | std::views::values, std::to_string(player),
                         deed.createtime());
}

// A heart that the two have filled stays full, though a sheet may ask for more since.
Intimacy FriendshipOf(Realm& realm, const std::string& pair) {
  Intimacy friendship = realm.World().RowsOf<Intimacy, std::string>().Find(pair).value_or(Intimacy());
  const std::vector<game::IntimacyConfigConfData>& levels = Data().friendship.intimacyShowList;
  // With 2 hearts filled, 120 points and a second heart that now asks for 150, the pair counts as
  // having 150. The smaller number guards against a sheet with fewer hearts than the pair has
  // filled. Nothing is stored here.
  if (const size_t filled = std::min(size_t(friendship.hearts), levels.size()); filled > 0)
    friendship.points = std::max(friendship.points, levels[filled - 1].intimacy);
  return friendship;
}

JointPlan PlanOf(Realm& realm, const std::string& pair) {
  return realm.World().RowsOf<JointPlan, std::string>().Find(pair).value_or(JointPlan());
}

std::vector<game::IntimacyConfigConfData> HeartsOf(Realm& realm, const std::string& pair) {
  return PlanOf(realm, pair).Of(Data().friendship.intimacyShowList);
}

// Both get a present for each goal of their day that `doer` has reached by going from `before` to `after`.
void CelebrateDay(Realm& realm, int doer, int other, int before, int after, int byOther) {
  // Yields the next goal that isn't reached yet. Going from the one before the deed to the one
  // after it passes each goal reached: if the first was next and now the third is, the first two
  // are celebrated. For this `after` mustn't be less than `before`. Neighbours get no mail.
  const auto nextAt = [&](int points) {
    return game::GoodDay{points, byOther}.Next(Data().friendship.goalsOfDay);
  };
  for (auto goal = nextAt(before); goal != nextAt(after); ++goal)
    for (const auto& [each, theirFriend] : {std::pair{doer, other}, {other, doer}})
      if (!FindNeighbour(each))
        SendMail(realm.GetPlayer(each), "together", Sum(goal->items), GetPerson(realm, theirFriend).name);
}

// The deed is taken by value, because it gets a status and an id of the pair's own list, which
// differ from those in the feed.
void GrowCloser(Realm& realm, int one, int other, Entry deed) {
  const std::string pair = PairOf(one, other);
  Table<Entry> deeds = realm.World().RowsOf<Entry>(pair);
  // Both days are read before the deed is appended, or it would be counted twice.
  const int byOther = DayOf(deed, deeds, other).Points(), before = DayOf(deed, deeds, one).Points(),
            after = before + deed.closer();
  // Stored as read: ListFeed() works out the status only for a player's own feed.
  deed.set_status(1);
  Append(deeds, deed);
  Intimacy friendship = FriendshipOf(realm, pair);
  friendship.points = std::min(friendship.points + deed.closer(), game::kMostCount);
  // Also those of hearts that a sheet has since brought nearer.
  const std::vector<game::IntimacyConfigConfData> levels = HeartsOf(realm, pair);
  // One deed may fill several hearts. With 1 heart, 210 points and hearts at 50, 100, 200 and 300,
  // the second and third are given and it stops at the fourth. This relies on thresholds that
  // rise.
  for (; friendship.hearts < int(levels.size()); ++friendship.hearts) {
    const game::IntimacyConfigConfData& heart = levels[size_t(friendship.hearts)];
    if (friendship.points < heart.intimacy) break;
    for (const auto& [each, theirFriend] : {std::pair{one, other}, {other, one}})
      if (!FindNeighbour(each))
        SendMail(realm.GetPlayer(each), "closer", Sum(heart.rewards), GetPerson(realm, theirFriend).name);
  }
  realm.World().RowsOf<Intimacy, std::string>().Put(pair, friendship);
  CelebrateDay(realm, one, other, before, after, byOther);
}

// Tells in the deed what it brings. False for who is no friend, and for what no longer counts that day.
bool Weigh(Entry& deed, Player& to, int from) {
  // It is enough that one of the two has the other as a friend.
  if (!HasFriend(to.realm, to.id, from) && !HasFriend(to.realm, from, to.id)) return false;
  // Stays empty for a deed without goods, which differs from goods that are worth 0.
  std::optional<int> inGoods;
  if (deed.itemlist_size() > 0) {
    int coins = 0;
    for (const ws::CommonItemInfo& goods : deed.itemlist())
      coins += MarketValue(goods.itemid()) * int(goods.itemcnt());
    // Measured by the level of the receiver, not of the giver.
    inGoods = game::WorkInGoods(CountItem(to, game::kLevelKey), coins);
  }
  const FriendlyDay before = DayOf(deed, to.realm.World().RowsOf<Entry>(PairOf(to.id, from)), from);
  const FriendlyDay after =
      before.With(SocialNotifyType(deed.notifytype()), to.id, from, deed.createtime(), inGoods);
  deed.set_work(after.work);
  deed.set_closer(after.Points() - before.Points());
  // Decided by the work and not by the points. A deed that adds work but no point yet is stored
  // all the same, so that DayOf() finds it for the next one.
  return after.work > before.work;
}

// --- What two friends build ---

void TellPlan(Player& player, int theirFriend) {
  const JointPlan plan = PlanOf(player.realm, PairOf(player.id, theirFriend));
  ws::FriendsPlan push({.heart = plan.heart});
  GetPerson(player.realm, theirFriend).ToMessage(*push.mutable_user());
  push.mutable_instead()->insert(plan.instead.begin(), plan.instead.end());
  player.Push("game.friend.plan", push);
}

// Friends who have chosen nothing have no row and are left out.
void TellPlans(Player& player) {
  for (const int id : FriendsOf(player.realm, player.id))
    if (player.realm.World().RowsOf<JointPlan, std::string>().Find(PairOf(player.id, id)))
      TellPlan(player, id);
}

// Whoever comes later finds it settled.
void ChooseNext(Player& player, const ws::BuildNext& request) {
  Realm& realm = player.realm;
  const int theirFriend = PlayerId(request.user().userid());
  Require(AreFriends(realm, player.id, theirFriend), "no friends", game::NetWorkErrorCode::StateError);
  const std::string pair = PairOf(player.id, theirFriend);
  std::vector<game::IntimacyConfigConfData> waiting = HeartsOf(realm, pair);
  const int points = FriendshipOf(realm, pair).points;
  // Leaves the hearts that are still to be filled; the first of them is what the two build next.
  std::erase_if(waiting, [&](const auto& heart) { return heart.intimacy <= points; });
  // Also makes sure that something is waiting, which front() below needs.
  Require(std::ranges::count(waiting, request.present(), &game::IntimacyConfigConfData::Present) > 0,
          "they can't build that", game::NetWorkErrorCode::ParamError);
  JointPlan plan = PlanOf(realm, pair);
  // The plan's heart is the last one that has been decided. If the friend was faster, the player
  // isn't refused but told the plan as it stands.
  if (plan.heart >= waiting.front().level) return TellPlan(player, theirFriend);
  plan.heart = waiting.front().level;
  plan.Swap(waiting.front().Present(), request.present());
  realm.World().RowsOf<JointPlan, std::string>().Put(pair, plan);
  TellPlan(player, theirFriend);
  if (!FindNeighbour(theirFriend)) TellPlan(realm.GetPlayer(theirFriend), player.id);
}

// The player's own feed, or with a user the deeds between the two.
void ListFeed(Player& player, const ws::GetSocialNotifyListReq& request, ws::GetSocialNotifyListResp& reply) {
  *reply.mutable_pageinfo() = request.pageinfo();
  *reply.mutable_notifytype() = request.notifytype();
  reply.set_userid(request.userid());

  const bool isOwn = request.userid() == 0;
  const Table<Entry> list = isOwn ? player.RowsOf<Entry>()
                                  : player.realm.World().RowsOf<Entry>(PairOf(player.id, request.userid()));
  // A size of 0 or less becomes 1, and 5000 becomes 100.
  const int size = std::clamp(request.pageinfo().pagesize(), 1, kLargestPage);
  // Page 3 of 20 entries skips 40. Widened before multiplying, so a huge page number can't
  // overflow; page 0 gives a negative number and shows the same as page 1.
  int64_t skipped = (int64_t{request.pageinfo().pagenum()} - 1) * size;
  for (auto& [id, entry] : list.Read({.backwards = true})) {
    // Filtered before skipping, so that pages count only entries of the types asked for.
    if (!request.notifytype().empty() && std::ranges::count(request.notifytype(), entry.notifytype()) == 0)
      continue;
    if (skipped-- > 0) continue;
    if (isOwn) entry.set_status(id <= player.Get<FeedMark>().readUpTo);
    // Shows the sender as they are now; if they can't be found, what was stored with the entry
    // stays.
    if (const auto from = FindPerson(player.realm, PlayerId(entry.fromuser().userid())))
      from->ToMessage(*entry.mutable_fromuser());
    *reply.add_notifylist() = std::move(entry);
    if (reply.notifylist_size() == size) break;
  }
}

void ReadFeed(Player& player, const ws::ReadSocialNotifyReq& request) {
  // Entries that come later get higher ids and so are unread.
  if (request.all()) player.Edit<FeedMark>().readUpTo = player.RowsOf<Entry>().Last();
}

// Clears the deleted player out of the others' feeds and drops all three kinds of rows that each
// pair with them has.
void ForgetNews(Player& gone, const std::vector<Player*>& others) {
  for (Player* other : others) {
    Table<Entry> news = other->RowsOf<Entry>();
    for (const auto& [id, entry] : news.Read())
      if (PlayerId(entry.fromuser().userid()) == gone.id) news.Erase(id);
    const std::string pair = PairOf(other->id, gone.id);
    gone.realm.World().RowsOf<Entry>(pair).Clear();
    gone.realm.World().RowsOf<Intimacy, std::string>().Erase(pair);
    gone.realm.World().RowsOf<JointPlan, std::string>().Erase(pair);
  }
}

}  // namespace

void Notify(Player& to, int from, SocialNotifyType type, const ItemCounts& items, Moment time, int prop) {
  const std::optional<Person> sender = FindPerson(to.realm, from);
  if (!sender) return;
  ws::PushNewSocialNotify push;
  // A reference into the push: the id, work and closeness set further down go out with it.
  Entry& entry = *push.mutable_notifyinfo();
  sender->ToMessage(*entry.mutable_fromuser());
  entry.set_notifytype(int(type));
  entry.set_createtime(time);
  const auto list = [&](int item, int count) {
    *entry.add_itemlist() = ws::CommonItemInfo({.itemid = item, .itemcnt = count});
  };
  for (const auto& [item, count] : items) list(item, count);
  if (prop) list(prop, 1);
  // These two are told once a day for each sender. The receiver's own feed is asked, so it must
  // happen before the entry is appended.
  const bool isNewsOnce = type == SocialNotifyType::FollowNotice || type == SocialNotifyType::SitTogether;
  if (isNewsOnce && DayOf(entry, to.RowsOf<Entry>(), from).kinds.contains(type)) return;
  const bool counts = Weigh(entry, to, from);
  Append(to.RowsOf<Entry>(), entry);
  LeaveTrace(to.realm, from, to.id);
  if (!IsByRaccoon(type)) NotePresence(to.realm, from, to.id, time);
  to.Push("game.social.notify.new", push);

  // Comes after the push, so the deed is sent to the player before the mail that it may bring.
  if (counts) GrowCloser(to.realm, from, to.id, entry);
}

int IntimacyOf(Realm& realm, int one, int other) { return FriendshipOf(realm, PairOf(one, other)).points; }

// Goes through the sheet in its order and keeps the last heart within the points. As the points
// come from FriendshipOf(), a filled heart isn't lost when the sheet asks for more.
const game::IntimacyConfigConfData* HeartOf(Realm& realm, int one, int other) {
  const game::IntimacyConfigConfData* last = nullptr;
  const int points = IntimacyOf(realm, one, other);
  for (const game::IntimacyConfigConfData& heart : Data().friendship.intimacyShowList)
    if (heart.intimacy <= points) last = &heart;
  return last;
}

FEATURE(Feed) {
  game.Answer("social.list", ListFeed);
  game.Answer("social.read", ReadFeed);
  game.Answer("friend.build", ChooseNext);
  on.State(TellPlans);
  on.AccountDeletion(ForgetNews);
}

}  // namespace server
