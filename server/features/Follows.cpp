// Following a player needs no consent; they may remove a fan.
#include "game/protocol/Game.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/neighbours/Habits.h"
#include "server/social/Manners.h"

namespace server {
namespace {

using game::FansActionType;
using game::FollowReqType;
using game::NetWorkErrorCode;

// The limit of 500 holds for how many one player follows. Nothing here limits how many fans a
// player can have.
constexpr int kFollowsPerPage = 50, kMostFollowed = 500;

// Each bond is kept as two such rows with the same time: one in the fan's list and one in the
// idol's.
struct Follow {
  Moment since = 0;
  FIELDS(since)
};

// By the other's id. The world keeps them, so that no neighbour has to move in.
Table<Follow> ListOf(Realm& realm, int id, FollowReqType type) {
  // A player has one table for each type, so the same id can stand in both when two players follow
  // each other.
  return realm.World().RowsOf<Follow>(fmt::format("{}/{}", id, int(type)));
}

// Following again changes nothing and sends no second notice. The limit is checked before either
// row is written, so a refusal leaves no half of a bond: with 499 followed one more is accepted,
// with 500 it is refused.
void BeginFollowing(Player& idol, int fan, Moment time) {
  Table<Follow> followed = ListOf(idol.realm, fan, FollowReqType::Follow);
  if (followed.Has(idol.id)) return;
  if (followed.Count() >= kMostFollowed) throw Refusal{NetWorkErrorCode::ErrUnlock, "too many are followed"};
  followed.Put(idol.id, {time});
  ListOf(idol.realm, idol.id, FollowReqType::Fans).Put(fan, {time});
  Notify(idol, fan, game::SocialNotifyType::FollowNotice, {}, time);
}

// Both rows have to go together, or one side would still list the other.
void EndFollowing(Realm& realm, int idol, int fan) {
  ListOf(realm, fan, FollowReqType::Follow).Erase(idol);
  ListOf(realm, idol, FollowReqType::Fans).Erase(fan);
}

void ChangeFollowing(Player& player, const ws::UserFollowActionReq& request) {
  const int other = PlayerId(request.otherid());
  if (other == player.id) throw Refusal{NetWorkErrorCode::ParamError, "nobody follows themselves"};
  // There is no default: an unknown operation falls out of the switch and is refused below.
  switch (FansActionType(request.optype())) {
    case FansActionType::Follow:
      Approach(player.realm, player.id, other);
      return BeginFollowing(player.realm.GetPlayer(other), player.id, Now());
    case FansActionType::UnFollow:
      return EndFollowing(player.realm, other, player.id);
    case FansActionType::Remove:
      // The same as unfollowing with the roles exchanged: here the player is the idol and the
      // other one the fan.
      return EndFollowing(player.realm, player.id, other);
  }
  throw Refusal{NetWorkErrorCode::ParamError, "no such operation"};
}

void ListPage(Player& player, const ws::GetFollowInfoReq& request, ws::GetFollowInfoResp& reply) {
  reply.set_querytype(request.querytype());
  reply.set_offset(request.offset());
  // Counts people, not rows: an id without a person is passed over before the offset is counted
  // down. With an offset of 2, the first two people found are skipped and the third is listed.
  int skipped = request.offset();
  for (const auto& [id, follow] :
       ListOf(player.realm, player.id, FollowReqType(request.querytype())).Read()) {
    const std::optional<Person> person = FindPerson(player.realm, int(id));
    if (!person || skipped-- > 0) continue;
    person->ToMessage(*reply.add_userinfo());
    if (reply.userinfo_size() == kFollowsPerPage) break;
  }
}

// The neighbour is the fan and the player the idol. The row gets the time of the encounter instead
// of the present one.
void Follow(const Encounter& at) { BeginFollowing(at.player, at.neighbour.id, at.time); }

}  // namespace

FEATURE(Follows) {
  game.Answer("social.follow.action", ChangeFollowing);
  game.Answer("social.follow.info", ListPage);
  on.AccountDeletion([](Player& gone, const std::vector<Player*>&) {
    // The lists of the others name this player too, so both directions are ended through
    // EndFollowing.
    for (const auto& [idol, follow] : ListOf(gone.realm, gone.id, FollowReqType::Follow).Read())
      EndFollowing(gone.realm, int(idol), gone.id);
    for (const auto& [fan, follow] : ListOf(gone.realm, gone.id, FollowReqType::Fans).Read())
      EndFollowing(gone.realm, gone.id, int(fan));
  });
  AddHabit(game, {.name = "follow", .every = kDay, .first = 25 * kMinute, .missed = 1, .act = Follow});
}

}  // namespace server
