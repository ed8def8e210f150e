/*
 * Lets players look at the islands of others, like them, sit down there and go home. Nobody
 * announces an arrival: each ShowIsland renews the guest's Look, and HostOf and PeopleOn take a
 * guest as present while that Look is recent. Looks and seats are shared by the realm, while guest
 * entries and likes are kept with the host. Neighbours use the same SignGuestBook and AddLike
 * through DropBy, with the time of their encounter.
 */
#include "server/features/Visits.h"
#include "engine/core/Lookup.h"
#include "game/protocol/Game.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/SocialRules.h"
#include "server/Calendar.h"
#include "server/Deeds.h"
#include "server/Directory.h"
#include "server/Realm.h"
#include "server/Service.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Snapshot.h"
#include "server/neighbours/Habits.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"

namespace server {
namespace {

using game::NetWorkErrorCode;
using game::SocialNotifyType;

struct VisitHooks {
  std::vector<ShowToVisitor> all;
};

// The games of guests ask for the island again and again as long as they are there.
struct Guests {
  struct Look {
    int host = 0;
    Moment time = 0;
    int hostIsWith = 0;  // as the guest knows; 0: at home
    bool IsRecent() const {
      constexpr int kPatience = 15;  // seconds
      // A look still counts at exactly 15 seconds. One never set has time 0 and so counts as long
      // past.
      return ClockTime() <= time + kPatience;
    }
  };
  std::map<int, Look> looks;
};

constexpr int kSitsFor = 60;  // seconds, where there is room for two

// By the id of who sits, so a person has one seat at a time, while several people can share the
// same seat.
struct Seats {
  struct Sitter {
    int island = 0;
    int64_t seat = 0;
    Moment until = 0;
  };
  std::map<int, Sitter> taken;
};

// What one guest has done on an island.
struct GuestEntry {
  // The numbers of the last day and week in which it happened, not counts.
  int dayOfVisit = 0, weekOfLike = 0;
  Moment lastVisit = 0;
  FIELDS(dayOfVisit, weekOfLike, lastVisit)
};

// So many of them score in a day, since guests made for the purpose could otherwise win the league of likes.
constexpr int kBeginnersLikesADay = 3;

// `count` has every like; `scoreless` tells how many of them LikesThatScore leaves out.
struct Likes {
  int count = 0;
  DailyCount ofBeginners;
  int scoreless = 0;
  FIELDS(count, ofBeginners, scoreless)
};

std::map<int, Seats::Sitter>& TakenSeats(Realm& realm) {
  // Clears out those whose time is up or who have left the realm, so callers can look up each
  // sitter as a player.
  std::map<int, Seats::Sitter>& taken = realm.Shared<Seats>().taken;
  std::erase_if(taken, [&](const auto& sitter) {
    return sitter.second.until <= ClockTime() || !realm.HasPlayer(sitter.first);
  });
  return taken;
}

// A copy, or an empty entry for a new guest. Changes last only when they are put back.
GuestEntry EntryOf(Player& host, int guest) {
  return host.RowsOf<GuestEntry>().Find(guest).value_or(GuestEntry());
}

Player& Host(Player& guest, const std::string& id) {
  if (PlayerId(id) == guest.id)
    throw Refusal{NetWorkErrorCode::ParamError, "that is the player's own island"};
  return guest.realm.GetPlayer(PlayerId(id));
}

void TellProfile(Player& player) {
  ws::GetUserInfoResp profile;
  // Makes the field present in the message though nothing is set in it.
  profile.mutable_commonresp();
  GetPerson(player.realm, player.id).ToMessage(*profile.mutable_userinfo());
  profile.set_likecount(LikesOf(player.realm, player.id));
  player.Push("rpc.user.info.get", profile);
}

// False when the guest has liked this island in that week already. If a like were for ever, the league of
// likes would soon get no more.
bool AddLike(Player& host, int guest, Moment time) {
  GuestEntry entry = EntryOf(host, guest);
  // Writes the week and compares the old one in one step. A second like in the same week returns
  // here, and the changed copy is dropped. The next week's number differs, so the like counts
  // again.
  if (std::exchange(entry.weekOfLike, kWeeks.At(time)) == kWeeks.At(time)) return false;
  host.RowsOf<GuestEntry>().Put(guest, entry);
  ++host.Edit<Likes>().count;
  TellProfile(host);
  Notify(host, guest, SocialNotifyType::LikeFarm, {}, time);
  return true;
}

void TellWhere(Player& player, int other, int host) {
  ws::Whereabouts push;
  GetPerson(player.realm, other).ToMessage(*push.mutable_user());
  // Host 0 means at home, and the field is then left out.
  if (host) GetPerson(player.realm, host).ToMessage(*push.mutable_host());
  player.Push("game.friend.where", push);
}

void TellSitter(Player& player, int id, const Seats::Sitter& sitter) {
  // The seconds that remain, so who comes 20 seconds after somebody sat down is told 40.
  ws::SitDown push({.uniqueunitid = sitter.seat, .seconds = int(sitter.until - ClockTime())});
  GetPerson(player.realm, id).ToMessage(*push.mutable_user());
  GetPerson(player.realm, sitter.island).ToMessage(*push.mutable_host());
  player.Push("game.friend.sit", push);
}

void ShowIsland(Player& guest, const ws::GetFriendAssetReq& request, ws::GetFriendAssetResp& island) {
  island.set_userid(request.userid());
  Player& host = Host(guest, request.userid());
  // The snapshot holds all that the host's own game gets. The parts to be shown are moved over one
  // by one, so something new in it stays hidden until it is added here.
  ws::GetUserAssetResp state = TakeSnapshot(host);
  island.mutable_unitlist()->Swap(state.mutable_unitlist());
  island.mutable_productlist()->Swap(state.mutable_productlist());
  island.mutable_orderinfolist()->Swap(state.mutable_orderinfolist());
  island.mutable_maplist()->Swap(state.mutable_maplist());
  island.mutable_lockregion()->Swap(state.mutable_lockregion());
  island.mutable_terrainunits()->swap(*state.mutable_terrainunits());
  island.mutable_groundunits()->swap(*state.mutable_groundunits());
  island.mutable_unitmount()->swap(*state.mutable_unitmount());
  *island.mutable_levelinfo() = state.levelinfo();
  // What else they own is nobody's business.
  (*island.mutable_resource())[game::kVitalityKey] = CountItem(host, game::kVitalityKey);
  island.set_timezonetime(Now());
  island.mutable_likeinfolist()->set_likecount(LikesOf(guest.realm, host.id));
  island.mutable_likeinfolist()->set_iflike(EntryOf(host, guest.id).weekOfLike == kWeeks.Current());
  // Other features add their part of the island here, through OnVisit.
  for (const ShowToVisitor show : guest.realm.Shared<VisitHooks>().all) show(host, guest, island);

  const Player* elsewhere = HostOf(host);
  const int hostIsWith = elsewhere ? elsewhere->id : 0;
  // Renews the look and keeps the former one, to tell a new visit from one more request of the
  // same visit.
  const Guests::Look before =
      std::exchange(guest.realm.Shared<Guests>().looks[guest.id], {host.id, ClockTime(), hostIsWith});
  // Says where the host is when the visit begins or the host has moved since, not at each request.
  if (before.host != host.id || !before.IsRecent() || before.hostIsWith != hostIsWith)
    TellWhere(guest, host.id, hostIsWith);
  // True on the first visit of the day, so the deed counts once a day for each host.
  if (SignGuestBook(host, guest.id, ClockTime())) Did(guest, {Verb::Visited, host.id});
  // As long as they are there, and with whoever has sat down before.
  TellWhere(host, guest.id, host.id);
  for (const auto& [id, sitter] : TakenSeats(guest.realm))
    if (sitter.island == host.id)
      for (Player* each : {&guest, &host}) TellSitter(*each, id, sitter);
}

void Like(Player& guest, const ws::FriendLikeReq& request) {
  Player& host = Host(guest, request.touserid());
  Approach(guest.realm, guest.id, host.id);
  // Thrown before the beginners' likes are counted, so a repeated like uses up none of them.
  if (!AddLike(host, guest.id, ClockTime()))
    throw Refusal{NetWorkErrorCode::StateError, "an island is liked once a week"};
  if (!HasPassed(guest, Gate::LeagueMatchModule)) {
    // The fourth like of a day from beginners raises both `count` and `scoreless`, so the host's
    // score stays the same.
    Likes& likes = host.Edit<Likes>();
    if (likes.ofBeginners.Today() < kBeginnersLikesADay)
      likes.ofBeginners.Add();
    else
      ++likes.scoreless;
  }
  Did(guest, {Verb::Liked, host.id});
}

std::set<int> PeopleOn(Player& host) {
  // The host is always among them, even offline or away; PeopleThere takes them out in that case.
  std::set<int> people{host.id};
  std::map<int, Guests::Look>& looks = host.realm.Shared<Guests>().looks;
  std::erase_if(looks, [](const auto& guest) { return !guest.second.IsRecent(); });
  // A recent look isn't enough: HostOf also wants the guest online and looking at this island.
  for (const auto& [guest, look] : looks)
    if (host.realm.HasPlayer(guest) && HostOf(host.realm.GetPlayer(guest)) == &host) people.insert(guest);
  return people;
}

// Whoever waits for them there, or has just been with them, needn't wait until their looks are old.
void GoHome(Player& guest, const ws::Whereabouts&) {
  // Both lookups come before the look is erased, since HostOf reads it. Those told are the guests
  // on the player's own island and the host just left.
  std::set<int> told = PeopleOn(guest);
  if (const Player* host = HostOf(guest)) told.insert(host->id);
  told.erase(guest.id);
  guest.realm.Shared<Guests>().looks.erase(guest.id);
  for (const int id : told) TellWhere(guest.realm.GetPlayer(id), guest.id, 0);
}

// All who are on that island see it, and the friend hears it wherever they are. A neighbour joins at once;
// who plays does so by hand.
void Sit(Player& player, const ws::SitDown& request) {
  std::map<int, Seats::Sitter>& taken = TakenSeats(player.realm);
  const int64_t seat = request.uniqueunitid();
  const int theirFriend = PlayerId(request.user().userid());
  Player* host = HostOf(player);
  const bool isAtHome = request.has_host() && PlayerId(request.host().userid()) == player.id;
  // The friend's island if the player is there now and the request doesn't name the player's own
  // as host; otherwise the player's own.
  Player* island = host && host->id == theirFriend && !isAtHome ? host : &player;
  // A negative seat stands for a present: -5 asks for present 5 in the list. Other seats must be
  // buildings on that island.
  const bool isThere = seat < 0 ? std::ranges::count(Data().friendship.intimacyShowList, -seat,
                                                     &game::IntimacyConfigConfData::Present) > 0
                                : island->Get<Island>().buildings.contains(seat);
  if (!isThere) throw Refusal{NetWorkErrorCode::ParamError, "there is no such seat"};
  const Seats::Sitter* before = engine::FindValue(taken, player.id);
  // Asking again for the same seat neither extends the time nor notifies anybody.
  if (before && before->island == island->id && before->seat == seat) return;
  std::vector<int> sitting{player.id};
  const bool isWithThem = island->id == theirFriend || AreFriends(player.realm, player.id, theirFriend);
  if (FindNeighbour(theirFriend) && isWithThem) sitting.push_back(theirFriend);
  // The player is seated in the first round, so in the second a neighbour who joins finds them
  // there, and both are notified.
  for (const int id : sitting) {
    for (const auto& [other, place] : taken) {
      if (other == id || place.island != island->id || place.seat != seat) continue;
      Notify(player.realm.GetPlayer(other), id, SocialNotifyType::SitTogether);
      Notify(player.realm.GetPlayer(id), other, SocialNotifyType::SitTogether);
    }
    // Replaces the seat that this person had before, wherever it was.
    taken[id] = {island->id, seat, ClockTime() + kSitsFor};
    std::set<int> told = PeopleOn(*island);
    if (AreFriends(player.realm, player.id, theirFriend)) told.insert(theirFriend);
    for (const int each : told) TellSitter(player.realm.GetPlayer(each), id, taken[id]);
  }
}

void DropBy(const Encounter& at) {
  // The time of the encounter is passed on, so day, week and notice follow it and not the clock.
  SignGuestBook(at.player, at.neighbour.id, at.time);
  if (at.dice.Range(0, 2) == 0) AddLike(at.player, at.neighbour.id, at.time);
}

}  // namespace

bool SignGuestBook(Player& host, int guest, Moment time) {
  constexpr int kSameVisit = 5 * kMinute;  // who comes back by then was hardly away
  GuestEntry entry = EntryOf(host, guest);
  const bool isFirstToday = std::exchange(entry.dayOfVisit, kDays.At(time)) != kDays.At(time);
  // After a visit at 12:00, one at 12:03 isn't new, but it moves the time on. A guest whose game
  // asks every few seconds therefore stays within one visit, however long it lasts.
  const bool isNew = std::exchange(entry.lastVisit, time) + kSameVisit <= time;
  host.RowsOf<GuestEntry>().Put(guest, entry);
  // Friends are announced at each new visit, others once a day.
  if (isFirstToday || (isNew && HasFriend(host.realm, host.id, guest)))
    Notify(host, guest, SocialNotifyType::VisitFarm, {}, time);
  return isFirstToday;
}

Player* HostOf(Player& guest) {
  // Without an entry this is an empty look, which isn't recent, so the result is null.
  const Guests::Look look = engine::ValueOr(guest.realm.Shared<Guests>().looks, guest.id);
  const bool isThere = guest.IsOnline() && look.IsRecent() && guest.realm.HasPlayer(look.host);
  return isThere ? &guest.realm.GetPlayer(look.host) : nullptr;
}

std::set<int> PeopleThere(Player& host) {
  std::set<int> people = PeopleOn(host);
  // Offline, or on somebody else's island.
  if (!host.IsOnline() || HostOf(host)) people.erase(host.id);
  return people;
}

void PushToIsland(Player& host, std::string_view event, const google::protobuf::MessageLite& message) {
  // Reaches the host too, even when they are away.
  for (const int id : PeopleOn(host)) host.realm.GetPlayer(id).Push(event, message);
}

void OnVisit(Service& game, ShowToVisitor show) { game.realm.Shared<VisitHooks>().all.push_back(show); }

int LikesOf(Realm& realm, int id) {
  // Neighbours have lived here for a while.
  const Neighbour* neighbour = FindNeighbour(id);
  // A neighbour of level 10 with id 12 starts from 100 / 3 + 5 = 38. The id makes those of one
  // level differ, yet the number stays the same at each call.
  const int earlier = neighbour ? neighbour->level * neighbour->level / 3 + id % 7 : 0;
  return earlier + (realm.HasPlayer(id) ? realm.GetPlayer(id).Get<Likes>().count : 0);
}

int LikesThatScore(Player& player) {
  return LikesOf(player.realm, player.id) - player.Get<Likes>().scoreless;
}

FEATURE(Visits) {
  game.Answer("friend.asset.get", ShowIsland);
  game.IsLook("friend.asset.get");  // every few seconds of a visit, and as large as the island
  game.Answer("friend.like", Like);
  game.Answer("friend.sit", Sit);
  game.Answer("friend.where", GoHome);
  on.State(TellProfile);
  on.AccountDeletion([](Player& gone, const std::vector<Player*>& others) {
    // Removes what the deleted player left in the guest books of others.
    for (Player* host : others) host->RowsOf<GuestEntry>().Erase(gone.id);
  });
  AddHabit(game, {.name = "visit", .every = 2 * kHour, .first = 5 * kMinute, .missed = 3, .act = DropBy});
}

}  // namespace server
