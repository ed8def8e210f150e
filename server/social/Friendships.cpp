/*
 * Keeps, for each player or neighbour, one stored row with friends and open requests, and answers
 * the game's friend requests from it. A friendship is two entries, one in each row, so code that
 * makes or ends one has to touch both sides. Reads go through CircleOf, which leaves out those who
 * are gone, and changes through Edit, which writes the cleaned row back. A request passes from
 * AskForFriendship to the askers of the other side, then through Decide to Befriend, which also
 * serves callers who skip the asking. Neighbours take the same path, driven by a deadline when
 * they are asked and by a habit when they ask.
 */
#include "server/social/Friendships.h"

#include "engine/core/Lookup.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Manners.h"
#include "server/social/Traces.h"
#include "server/social/Users.h"

namespace server {
namespace {

using game::Constant;

constexpr const char *kFriendNotification = "friend.notification", *kNeighbourAccepts = "friendship accepted";
// The second number is compared with all who wait for the player's answer, not with neighbours
// alone: three waiting players keep the neighbours from asking too.
constexpr int kTimeToAccept = 4, kMostWaitingNeighbours = 3;

// The world has one for each who has any.
struct Circle {
  // She is added by FriendsOf and HasFriend instead, so a loop over this list misses her.
  std::vector<int> friends;  // without the system friend
  std::vector<int> askers;   // who wait for an answer
  // Keyed by friend. TakeOff leaves the entry behind, and the next CircleOf drops it.
  std::map<int, Moment> since;
  FIELDS(friends, askers, since)
};

// Gives a copy, empty for an id without a row. Whoever is neither a neighbour nor a player of the
// realm falls out of it, but the stored row keeps them until the next Edit.
Circle CircleOf(Realm& realm, int id) {
  Circle circle = realm.World().RowsOf<Circle>().Find(id).value_or(Circle());
  const auto isGone = [&](int other) { return !FindNeighbour(other) && !realm.HasPlayer(other); };
  std::erase_if(circle.friends, isGone);
  std::erase_if(circle.askers, isGone);
  // Has to come after the friends are cleaned, so that the date of a friend who is gone goes with
  // them.
  std::erase_if(circle.since,
                [&](const auto& one) { return std::ranges::count(circle.friends, one.first) == 0; });
  return circle;
}

// The change works on a copy that is stored afterwards. If it refuses by an exception, nothing is
// written. It must not call Edit for the same id, since the outer Put would overwrite what the
// inner one stored.
template <class Change>
void Edit(Realm& realm, int id, Change change) {
  Circle circle = CircleOf(realm, id);
  change(circle);
  realm.World().RowsOf<Circle>().Put(id, circle);
}

// One side only. Ending a friendship takes two calls, with the ids swapped.
void TakeOff(Realm& realm, int id, int other) {
  Edit(realm, id, [&](Circle& circle) { std::erase(circle.friends, other); });
}

// Neighbours have no limit. For players the system friend counts as well: with a limit of 50, the
// list is full at 49 others.
bool IsFull(Realm& realm, int id) {
  return !FindNeighbour(id) && std::ssize(FriendsOf(realm, id)) >= GameSettings().maxfriendnum();
}

// A side that already lists the other needs no new place, so a friendship left on one side can be
// completed even when that list is full.
void RequireRoom(Realm& realm, int self, int other) {
  Require(HasFriend(realm, self, other) || !IsFull(realm, self), "too many friends",
          Constant::MyFriendReachLimit);
  Require(HasFriend(realm, other, self) || !IsFull(realm, other), "the other has too many friends",
          Constant::OtherFriendReachLimit);
}

sdk::FriendInfo FriendInfo(Realm& realm, int owner, int other) {
  sdk::FriendInfo info({.owneruserid = std::to_string(owner)});
  *info.mutable_frienduser() = UserOf(realm, other);
  return info;
}

sdk::FriendRequest RequestOf(Realm& realm, int from, int to) {
  const sdk::UserInfo asker = UserOf(realm, from);
  return sdk::FriendRequest({.fromuserid = asker.userid(),
                             .fromnickname = asker.nickname(),
                             .fromfaceurl = asker.faceurl(),
                             .touserid = std::to_string(to)});
}

// One side of a new friendship. Leaving early keeps out double entries and repeated notices, and
// it keeps the system friend from ever being stored, since HasFriend is true for her already.
void AddTo(Realm& realm, int id, int other) {
  if (HasFriend(realm, id, other)) return;
  Edit(realm, id, [&](Circle& circle) {
    circle.friends.push_back(other);
    circle.since[other] = Now();
  });
  LeaveTrace(realm, other, id);
  sdk::FriendAddedTips tips;
  *tips.mutable_friend_() = FriendInfo(realm, id, other);
  Notify(realm, id, kFriendNotification, sdk::FriendAddedNotification, tips);
  Introduce(realm, id, other);
  // A neighbour has a row here but is not looked up as a player.
  if (!FindNeighbour(id)) Did(realm.GetPlayer(id), {Verb::Befriended, other});
}

// `id` answers `asker`.
void Decide(Realm& realm, int id, int asker, bool accepts) {
  // The request must still be open, so a second answer to it is refused.
  Require(HasAskedForFriendship(realm, asker, id), "they haven't asked", game::NetWorkErrorCode::StateError);
  // Checked before the request is taken away: without room it stays open and can be accepted
  // later.
  if (accepts) RequireRoom(realm, id, asker);
  Edit(realm, id, [&](Circle& circle) { std::erase(circle.askers, asker); });
  const sdk::FriendApplicationResultTips tips(
      {.fromuserid = std::to_string(id),
       .touserid = std::to_string(asker),
       .handleresult = accepts ? Constant::AcceptApplication : Constant::RejectApplication});
  const int type =
      accepts ? sdk::FriendApplicationApprovedNotification : sdk::FriendApplicationRejectedNotification;
  // Both get the same notice, in which the sender is the one who answers, not the one who asked.
  for (const int side : {id, asker}) Notify(realm, side, kFriendNotification, type, tips);
  if (!accepts) return;
  Befriend(realm, id, asker);
  NoteFriendship(realm, id, asker);
}

// --- Requests ---

void Add(Player& player, const sdk::AddFriendReq& request) {
  AskForFriendship(player.realm, player.id, ReadPlayerId(player.realm, request.commid().touserid()));
}

// Whatever doesn't accept, rejects.
void Respond(Player& player, const sdk::AddFriendResponseReq& request) {
  Decide(player.realm, player.id, PlayerId(request.commid().touserid()),
         request.handleresult() == Constant::AcceptApplication);
}

// Askers for whom the player's list has no room go on waiting.
void RespondToAll(Player& player, const sdk::AddFriendResponseAllReq& request) {
  const bool accepts = request.handleresult() == Constant::AcceptApplication;
  // Room is looked up anew for each asker because every acceptance uses some. With two places left
  // and three askers who have room themselves, the first two become friends and the third waits.
  // The loop runs over a copy, so Decide may change the stored list meanwhile.
  for (const int asker : CircleOf(player.realm, player.id).askers)
    if (!accepts || (!IsFull(player.realm, player.id) && !IsFull(player.realm, asker)))
      Decide(player.realm, player.id, asker, accepts);
}

void Delete(Player& player, const sdk::DeleteFriendReq& request) {
  const int other = PlayerId(request.commid().touserid());
  // Needed ahead of the next check, which would let her pass: HasFriend says yes for her.
  Require(other != kSystemFriend, "she stays");
  Require(HasFriend(player.realm, player.id, other), "no friend", Constant::Error_1009);
  TakeOff(player.realm, player.id, other);
  TakeOff(player.realm, other, player.id);
  const sdk::FriendDeletedTips tips(
      {.opuserid = std::to_string(player.id), .targetuserid = std::to_string(other)});
  for (const int side : {player.id, other})
    Notify(player.realm, side, kFriendNotification, sdk::FriendDeletedNotification, tips);
  // That notice changes only the list of the player who has ended the friendship.
  if (!FindNeighbour(other)) TellFriends(player.realm.GetPlayer(other));
}

// --- Neighbours ---

void NeighbourAccepts(Player& player, int64_t id) {
  // The deadline's number is the neighbour, and the player is the one who asked.
  const int neighbour = int(id);
  if (!HasAskedForFriendship(player.realm, player.id, neighbour)) return;
  // The list may have filled up since the asking. The neighbour then rejects, where accepting
  // would end in a refusal inside Decide.
  const bool hasRoom = !IsFull(player.realm, player.id);
  Decide(player.realm, neighbour, player.id, hasRoom);
  // Comes after Decide because only friends hear a neighbour speak.
  if (hasRoom) Speak(*FindNeighbour(neighbour), Occasion::Greeting, player);
}

void NeighbourAsks(const Encounter& at) {
  if (std::ssize(CircleOf(at.player.realm, at.player.id).askers) < kMostWaitingNeighbours)
    AskForFriendship(at.player.realm, at.neighbour.id, at.player.id);
}

}  // namespace

std::vector<int> FriendsOf(Realm& realm, int id) {
  std::vector<int> friends = CircleOf(realm, id).friends;
  // She herself is left out of her own list.
  if (id != kSystemFriend) friends.insert(friends.begin(), kSystemFriend);
  return friends;
}

bool HasFriend(Realm& realm, int id, int other) {
  // Decided without the rows, as neither side stores this friendship. It holds in both directions,
  // so AreFriends is true with her as well, and false for her with herself.
  if (id == kSystemFriend || other == kSystemFriend) return id != other;
  return std::ranges::count(CircleOf(realm, id).friends, other) > 0;
}

bool AreFriends(Realm& realm, int one, int other) {
  return HasFriend(realm, one, other) && HasFriend(realm, other, one);
}

// Each side has its own date and the later one counts. If one side has none, the other's is taken.
int64_t FriendsSince(Realm& realm, int one, int other) {
  const auto since = [&](int id, int of) { return engine::ValueOr(CircleOf(realm, id).since, of); };
  return std::max(since(one, other), since(other, one));
}

// A request is kept in the row of the one who was asked, not of the asker.
bool HasAskedForFriendship(Realm& realm, int from, int to) {
  return std::ranges::count(CircleOf(realm, to).askers, from) > 0;
}

void AskForFriendship(Realm& realm, int from, int to) {
  Require(from != to, "that is you");
  // Needs both sides: someone who is listed on one side only may ask again.
  Require(!AreFriends(realm, from, to), "friends already", game::NetWorkErrorCode::StateError);
  RequireRoom(realm, from, to);
  // Two who ask each other agree: the second request counts as a yes to the first.
  if (HasAskedForFriendship(realm, to, from)) return Decide(realm, from, to, true);
  // Asking again while the first request waits changes nothing and sends no second notice.
  if (HasAskedForFriendship(realm, from, to)) return;
  Approach(realm, from, to);
  Edit(realm, to, [&](Circle& circle) {
    // Refusing inside the change keeps the row unwritten, and the notice below is not sent.
    Require(std::ssize(circle.askers) < GameSettings().maxfriendrequestnum(), "too many have asked them",
            Constant::OtherFriendReachLimit);
    circle.askers.push_back(from);
  });
  LeaveTrace(realm, from, to);
  sdk::FriendApplicationTips tips;
  *tips.mutable_fromtouser() = RequestOf(realm, from, to);
  Notify(realm, to, kFriendNotification, sdk::FriendApplicationNotification, tips);
  // The deadline is kept with the asker, who must therefore be a player when a neighbour is asked.
  if (FindNeighbour(to)) SetDeadline(realm.GetPlayer(from), kNeighbourAccepts, to, Now() + kTimeToAccept);
}

// Checks neither room nor request; Decide does that beforehand. A side that has the other already
// is left as it is.
void Befriend(Realm& realm, int one, int other) {
  AddTo(realm, one, other);
  AddTo(realm, other, one);
}

int64_t HeadStartOfFriends(Player& player) {
  // One online friend is enough, and more of them don't lengthen the time. Neighbours, the system
  // friend among them, don't count.
  const bool isAFriendHere = std::ranges::any_of(FriendsOf(player.realm, player.id), [&](int id) {
    return !FindNeighbour(id) && player.realm.HasPlayer(id) && player.realm.GetPlayer(id).IsOnline();
  });
  return isAFriendHere ? 10 * kMinute : 0;
}

void TellFriends(Player& player) {
  // Friendships used to end on one side only: whoever was left behind could neither talk nor ask again.
  for (const int id : CircleOf(player.realm, player.id).friends)
    if (!HasFriend(player.realm, id, player.id)) TakeOff(player.realm, player.id, id);
  // Built after the one-sided entries are gone, so that the player isn't shown a friend who no
  // longer lists them.
  sdk::SyncFriendResp sync;
  for (const int id : FriendsOf(player.realm, player.id))
    *sync.add_friendinfolist() = FriendInfo(player.realm, player.id, id);
  for (const int id : CircleOf(player.realm, player.id).askers)
    *sync.add_friendpmanagerequestlist() = RequestOf(player.realm, id, player.id);
  player.PushSocial("topic.friend.sync", sync);
}

FEATURE(Friendships) {
  social.Answer("friend.add", Add);
  social.Answer("friend.response", Respond);
  social.Answer("friend.response.all", RespondToAll);
  social.Answer("friend.delete", Delete);
  on.Deadline(kNeighbourAccepts, NeighbourAccepts);
  // The dates need no erasing here, as CircleOf drops those without a friend. Whoever is offline
  // gets the new list on entering.
  on.AccountDeletion([](Player& gone, const std::vector<Player*>& others) {
    for (Player* other : others) {
      Edit(gone.realm, other->id, [&](Circle& circle) {
        std::erase(circle.friends, gone.id);
        std::erase(circle.askers, gone.id);
      });
      if (other->IsOnline()) TellFriends(*other);
    }
    gone.realm.World().RowsOf<Circle>().Erase(gone.id);
  });
  AddHabit(game,
           {.name = "ask for friendship", .every = 6 * 3600, .first = 90, .missed = 2, .act = NeighbourAsks});
}

}  // namespace server
