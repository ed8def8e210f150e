// What the game shows of other players: rows of lists, profile pages and recommendations.
#include "game/config/records/BuildingConfig.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Calendar.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Decorations.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Gates.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/Market.h"
#include "server/features/Orders.h"
#include "server/features/Raccoons.h"
#include "server/features/Visits.h"
#include "server/neighbours/Neighbour.h"
#include "server/neighbours/Strangers.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

constexpr int kMostAskedFor = 500;
constexpr size_t kRecommended = 8;

struct ProfileHooks {
  std::vector<ShowOnProfile> all;
};

// 0 for a neighbour who hasn't moved in yet.
int DecorationScore(Realm& realm, int id) { return realm.HasPlayer(id) ? BeautyOf(realm.GetPlayer(id)) : 0; }

int HelpGivenBy(Realm& realm, int id) {
  // Neighbours have lived here for a while.
  const Neighbour* neighbour = FindNeighbour(id);
  const int earlier = neighbour ? neighbour->level + id % 9 : 0;
  return earlier + (realm.HasPlayer(id) ? TimesHelped(realm.GetPlayer(id)) : 0);
}

// A stranger moves in when somebody comes to see them, not for a list: that would keep everybody waiting.
bool IsHere(Realm& realm, int id) { return !FindStranger(id) || realm.HasPlayer(id); }

bool WantsHelp(Realm& realm, int id) {
  return id != kSystemFriend && IsHere(realm, id) && CountPleas(realm.GetPlayer(id)) > 0;
}

// What whoever comes to them finds there.
void LookAtIsland(Realm& realm, Person& person) {
  person.guards = person.isOnline;
  if (!IsHere(realm, person.id)) return;
  person.sells = std::ranges::count(GetStall(realm, person.id).places, ListingState::OnSale, &Listing::state);
  person.hunts = AreRaccoonsAbout(realm.GetPlayer(person.id));
}

// Those who really play come first: neighbours manage by themselves while a friend is here or asks.
bool DoNeighboursWait(Player& player) {
  return HeadStartOfFriends(player) > 0 ||
         std::ranges::any_of(FriendsOf(player.realm, player.id),
                             [&](int id) { return !FindNeighbour(id) && WantsHelp(player.realm, id); });
}

// Unknown ids are left out.
void DescribePlayers(Player& player, const ws::QueryUserInfoReq& request, ws::QueryUserInfoResp& reply) {
  *reply.mutable_querytypelist() = request.querytypelist();
  if (request.useridlist_size() > kMostAskedFor)
    throw Refusal{game::NetWorkErrorCode::ParamError, "too many players"};
  const auto isAsked = [&](ws::QueryType type) {
    return std::ranges::count(request.querytypelist(), type) > 0;
  };
  const bool mayHelp = isAsked(ws::QueryType_OrderIsHelp) && HasPassed(player, Gate::OrderHelp);
  const bool doNeighboursWait = mayHelp && DoNeighboursWait(player);
  Realm& realm = player.realm;
  for (const std::string& text : request.useridlist()) {
    std::optional<Person> person = FindPerson(realm, PlayerId(text));
    if (!person) continue;
    LookAtIsland(realm, *person);
    ws::UserInfoEx& card = *reply.add_userinfolist();
    person->ToMessage(*card.mutable_userinfo());
    if (mayHelp && !(doNeighboursWait && person->isNeighbour))
      card.set_orderishelp(WantsHelp(realm, person->id));
    card.set_decorationscores(DecorationScore(realm, person->id));
    card.set_likecount(LikesOf(realm, person->id));
    card.set_helptimes(HelpGivenBy(realm, person->id));
    if (isAsked(ws::QueryType_Contribute)) card.set_guildcontributscore(ClanPointsOf(player, person->id));
    card.set_sendgiftcount(HasGivenToday(player, person->id));
    card.set_intimacycount(IntimacyOf(realm, player.id, person->id));
  }
}

void ShowProfile(Player& player, const ws::VisitUserSelfInfoReq& request, ws::VisitUserSelfInfoResp& page) {
  Player& other = player.realm.GetPlayer(PlayerId(request.userid()));
  GetPerson(player.realm, other.id).ToMessage(*page.mutable_userinfo());
  page.mutable_levelinfo()->set_userlevel(CountItem(other, game::kLevelKey));
  page.mutable_levelinfo()->set_userexp(CountItem(other, game::kExpKey));
  page.set_peoplecount(CountItem(other, game::kPopulationKey));
  page.set_likecount(LikesOf(player.realm, other.id));
  page.set_decorationscores(DecorationScore(player.realm, other.id));
  for (const ShowOnProfile show : player.realm.Shared<ProfileHooks>().all) show(other, player, page);
}

// How likely two people are looking for each other: those who play just now, above all if they have come as
// far as each other, then those who were here today. Neighbours are there for everybody.
int Likeness(const Person& one, const Person& other) {
  constexpr int kSameStage = 3;  // levels
  if (other.isNeighbour || other.seen < Now() - kDay) return 0;
  if (!other.isOnline) return 1;
  return std::abs(one.level - other.level) <= kSameStage ? 3 : 2;
}

// Others each time, but the likeliest first.
void RecommendFriends(Player& player, const ws::FriendRecommendReq&) {
  std::vector<Person> strangers = WhoIsAround(player.realm);
  const std::vector<int> friends = FriendsOf(player.realm, player.id);
  std::erase_if(strangers, [&](const Person& person) {
    return person.id == player.id || std::ranges::count(friends, person.id) > 0;
  });
  std::ranges::shuffle(strangers, Dice("recommend", player.id, Now()));
  const Person self = GetPerson(player.realm, player.id);
  std::ranges::stable_sort(strangers, std::greater(),
                           [&](const Person& other) { return Likeness(self, other); });
  ws::PushRecommendFriend push;
  for (const Person& person : strangers) {
    if (HasAskedForFriendship(player.realm, player.id, person.id)) continue;
    person.ToMessage(*push.add_userinfolist());
    if (push.userinfolist_size() == kRecommended) break;
  }
  player.Push("game.recommend.friend", push);
}

}  // namespace

void OnProfile(Service& game, ShowOnProfile show) { game.realm.Shared<ProfileHooks>().all.push_back(show); }

FEATURE(PlayerCards) {
  game.Answer("user.info.get", DescribePlayers);
  game.Answer("friend.visit.user", ShowProfile);
  game.Answer("friend.recommend.list", RecommendFriends);
}

}  // namespace server
