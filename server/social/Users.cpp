/*
 * Serves what players see of each other: name, face and whether somebody is online. On entering, a
 * player claims their name and is sent their own record and the states of those they watch, who
 * hear of the arrival in turn; leaving tells them again. Neighbours have no connection that opens
 * or closes, so a look at intervals compares their state with the one last told. Changes of name
 * or face are checked, stored and then spread to the same circle. The checks for texts and names
 * at the end serve other features too.
 */
#include "server/social/Users.h"

#include "engine/core/Lookup.h"
#include "engine/core/Utf8.h"
#include "game/rules/Names.h"
#include "server/features/Features.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "server/social/Names.h"

namespace server {
namespace {

constexpr int kLongestNickname = 20, kLongestPage = 50, kMostAsked = 200;

struct Faces {
  std::vector<int> unlocked;  // besides the plain one
  FIELDS(unlocked)
};

// --- Who is online ---

std::set<int> WatchedBy(Realm& realm, int id) {
  // A set, because a friend may also be in a group with the player, and nobody should be told
  // twice.
  const std::vector<int> friends = FriendsOf(realm, id);
  std::set<int> watched(friends.begin(), friends.end());
  for (const Group& group : GroupsOf(realm, id))
    for (const Group::Member& member : group.members) watched.insert(member.id);
  // The groups list the player among their members.
  watched.erase(id);
  return watched;
}

// Takes the state as given, so that TellWatchers can report a coming or going as of now, whatever
// the record says.
sdk::UserWatchInfo StateOf(int id, bool isOnline, int64_t seen) {
  return sdk::UserWatchInfo({.userid = std::to_string(id), .onlinestatus = isOnline, .lastonlinets = seen});
}

sdk::UserWatchInfo StateOf(const Person& person) { return StateOf(person.id, person.isOnline, person.seen); }

void NotifyState(Realm& realm, int id, int type, const sdk::UserWatchInfo& state) {
  sdk::UserWatchlistTips tips;
  *tips.add_userwatchlist() = state;
  Notify(realm, id, "user.status.notification", type, tips);
}

// The friends on the player's own list, and the members of their groups.
void TellWatchers(Player& player, bool isOnline) {
  for (const int id : WatchedBy(player.realm, player.id))
    NotifyState(player.realm, id, sdk::UserOnlineStatusNotification, StateOf(player.id, isOnline, Now()));
}

// Neighbours come and go by the clock.
struct NeighboursTold {
  int64_t next = 0;  // a busy server skips seconds
  std::map<int, bool> areOnline;
};
// A type of its own, since Shared is asked by type. The key is the player who was told.
struct NeighboursToldTo : std::map<int, NeighboursTold> {};

void TellOfNeighbours(Player& player) {
  constexpr int kBetweenLooks = 10;
  NeighboursTold& told = player.realm.Shared<NeighboursToldTo>()[player.id];
  if (Now() < told.next) return;
  // Called every second, but after a look at 100 the calls from 101 to 109 return at once.
  told.next = Now() + kBetweenLooks;
  for (const int id : WatchedBy(player.realm, player.id)) {
    if (!FindNeighbour(id)) continue;
    const Person person = GetPerson(player.realm, id);
    // A new entry starts as false, which is also what an offline neighbour has: without isFirst,
    // nobody would be told of that one. The exchange stands before the test of isFirst so that the
    // new state is stored in either case.
    const auto [last, isFirst] = told.areOnline.try_emplace(id);
    if (std::exchange(last->second, person.isOnline) != person.isOnline || isFirst)
      NotifyState(player.realm, player.id, sdk::UserOnlineStatusNotification, StateOf(person));
  }
}

void TellSelf(Player& player) {
  sdk::SyncUserInfoResp self;
  *self.mutable_userinfo() = UserOf(player.realm, player.id);
  // The plain face belongs to everybody and isn't among the unlocked ones, so it is added here.
  self.add_avatarlist("0");
  for (const int face : player.Get<Faces>().unlocked) self.add_avatarlist(std::to_string(face));
  player.PushSocial("topic.user.sync", self);
}

void TellStates(Player& player) {
  // Forgets what was told on an earlier visit. The next look then comes without a wait and tells
  // of each watched neighbour once more.
  player.realm.Shared<NeighboursToldTo>().erase(player.id);
  sdk::SyncUserStatusResp states;
  for (const int id : WatchedBy(player.realm, player.id))
    *states.add_userwatchlist() = StateOf(GetPerson(player.realm, id));
  player.PushSocial("user.status.boot.sync", states);
  TellWatchers(player, true);
}

// --- Name and face ---

void TellOfNewLooks(Player& player, sdk::UserInfoUpdateResp& reply) {
  *reply.mutable_userinfo() = UserOf(player.realm, player.id);
  sdk::UserInfoListQueryResp list;
  *list.add_userinfos() = reply.userinfo();
  for (const int id : WatchedBy(player.realm, player.id)) Tell(player.realm, id, "user.info.list", list);
}

// A refusal carries the old record, so that the game shows that again.
void Rename(Player& player, const sdk::NicknameChangeReq& request, sdk::UserInfoUpdateResp& reply) {
  *reply.mutable_userinfo() = UserOf(player.realm, player.id);
  const std::string& name = request.nickname();
  RequireName(name, 1, kLongestNickname);
  // All checks come before the first change, so a refusal leaves the old name in place. Rows of
  // the player's own don't count as taken: "Anna" may become "ANNA".
  Require(!IsNameTaken(player.realm, player.id, name), "somebody else has that name");
  // Frees the looks of the old name, which TakeName would otherwise leave with the player.
  // TakeName does nothing for a taken name and doesn't say so, which is why that was checked
  // above.
  ReleaseName(player.realm, player.id);
  TakeName(player.realm, player.id, name);
  player.Edit<Profile>().name = name;
  TellOfNewLooks(player, reply);
}

void ChangeFace(Player& player, const sdk::AvatarChangeReq& request, sdk::UserInfoUpdateResp& reply) {
  *reply.mutable_userinfo() = UserOf(player.realm, player.id);
  const int face = PlayerId(request.avatarid());
  // UnlockFace never stores 0, so the plain face has to be let through by its text.
  Require(request.avatarid() == "0" || std::ranges::count(player.Get<Faces>().unlocked, face) > 0,
          "that face is locked");
  player.Edit<Profile>().face = face;
  TellOfNewLooks(player, reply);
}

void UnlockFacesOfWorkers(Player& player, DeedList deeds) {
  for (const Deed& deed : deeds)
    if (deed.verb == Verb::Hired || deed.verb == Verb::Trained) UnlockFace(player, deed.what);
}

// --- Looking others up ---

void Page(Realm& realm, const std::vector<Person>& people, const sdk::RequestPagination& page,
          sdk::GetUsersResp& reply) {
  // Without a size, a page is as long as it may be. Pages count from 1: of 120 people at 50 a
  // page, page 3 has those from index 100 to 119, and page 4 is empty. The total is that of all
  // people, not of the page.
  const int size = page.shownumber() > 0 ? std::min(page.shownumber(), kLongestPage) : kLongestPage;
  const int number = std::max(1, page.pagenumber());
  for (int i = (number - 1) * size; i < number * size && i < std::ssize(people); ++i)
    *reply.add_userlist()->mutable_user() = UserOf(realm, people[i].id);
  reply.set_totalnums(int(people.size()));
  reply.mutable_pagination()->set_currentpage(number);
  reply.mutable_pagination()->set_shownumber(size);
}

void Search(Player& player, const sdk::GetUsersReq& request, sdk::GetUsersResp& reply) {
  Page(player.realm, SearchPeople(player.realm, request.content()), request.pagination(), reply);
}

void Recommend(Player& player, const sdk::GetUsersReq& request, sdk::GetUsersResp& reply) {
  const std::vector<int> friends = FriendsOf(player.realm, player.id);
  std::vector<Person> people = WhoIsAround(player.realm);
  std::erase_if(
      people, [&](const Person& one) { return one.id == player.id || std::ranges::count(friends, one.id); });
  const int level = GetPerson(player.realm, player.id).level;
  // The nearest level comes first: for a player of level 10, somebody of level 9 precedes one of
  // level 12. Being stable, the sort keeps people who are equally near in the order they came in.
  std::ranges::stable_sort(people, {}, [&](const Person& one) { return std::abs(one.level - level); });
  Page(player.realm, people, request.pagination(), reply);
}

void Query(Player& player, const sdk::UserInfoQueryReq& request, sdk::UserInfoQueryResp& reply) {
  const int id = ReadPlayerId(player.realm, request.userid());
  // A reference into the reply, so that the clan added below is sent as well.
  sdk::UserInfo& user = *reply.mutable_userinfo() = UserOf(player.realm, id);
  for (const Group& group : GroupsOf(player.realm, id)) {
    // Teams and chat groups are passed over. For somebody without a clan, both fields stay unset.
    if (group.type != game::GroupType::Clan) continue;
    *user.mutable_groupinfo() = group.Info();
    *user.mutable_opuser() = group.MemberInfo(player.realm, id);
  }
}

void QueryList(Player& player, const sdk::UserInfoListQueryReq& request, sdk::UserInfoListQueryResp& reply) {
  Require(request.userids_size() <= kMostAsked, "too many at once");
  // Ids of nobody are left out instead of failing the whole request, so the reply may be shorter
  // than the list asked for, and its places needn't match.
  for (const std::string& id : request.userids())
    if (FindPerson(player.realm, PlayerId(id))) *reply.add_userinfos() = UserOf(player.realm, PlayerId(id));
}

}  // namespace

sdk::UserInfo UserOf(Realm& realm, int id) {
  const Person person = GetPerson(realm, id);
  sdk::UserInfo user;
  user.set_userid(std::to_string(id));
  user.set_nickname(person.name);
  user.set_faceurl(std::to_string(person.face));
  user.set_onlinestatus(person.isOnline);
  // 0 stands for no clan, and then the field stays empty instead of naming a clan "0".
  if (person.clan != 0) user.set_clanid(std::to_string(person.clan));
  return user;
}

int ReadPlayerId(Realm& realm, std::string_view id) { return GetPerson(realm, PlayerId(id)).id; }

void Tell(Realm& realm, int id, std::string_view event, const google::protobuf::MessageLite& message) {
  if (auto* player = engine::FindValue(realm.Players(), id))
    player->PushSocial(event, message);
  else if (realm.onTold)
    realm.onTold(realm, id);
}

void Notify(Realm& realm, int id, std::string_view event, int type,
            const google::protobuf::MessageLite& detail) {
  sdk::TipsComm tips({.tipstype = type});
  // The detail travels as bytes that don't say which message they are; the receiver has to tell by
  // the type, so the two must fit together.
  detail.SerializeToString(tips.mutable_detail());
  Tell(realm, id, event, tips);
}

void TellFriendsOfChange(Player& player) {
  sdk::FriendUpdatedTips tips;
  *tips.mutable_friend_()->mutable_frienduser() = UserOf(player.realm, player.id);
  // WatchedBy also yields mere fellow members of a group, so each is asked whether the player is
  // on their list, not the other way round.
  for (const int id : WatchedBy(player.realm, player.id))
    if (HasFriend(player.realm, id, player.id))
      Notify(player.realm, id, "friend.notification", sdk::FriendInfoUpdatedNotification, tips);
}

std::vector<int> Connected(Realm& realm) {
  std::vector<int> ids;
  // Players may be loaded without a social connection; those are left out.
  for (const auto& [id, player] : realm.Players())
    if (player.social) ids.push_back(id);
  return ids;
}

void Introduce(Realm& realm, int id, int other) {
  NotifyState(realm, id, sdk::UserWatchlistAddNotification, StateOf(GetPerson(realm, other)));
}

void UnlockFace(Player& player, int face) {
  // Without this, training a worker who was hired before would store the face twice and announce
  // it again.
  if (face == 0 || std::ranges::count(player.Get<Faces>().unlocked, face) > 0) return;
  player.Edit<Faces>().unlocked.push_back(face);
  sdk::AvatarAddSync added;
  added.add_avatarlist(std::to_string(face));
  player.PushSocial("game.avatar.add", added);
}

namespace {

// What changes other letters or takes no room: a text that has them isn't what it seems.
bool IsHidden(char32_t letter) {
  constexpr std::pair<char32_t, char32_t> kHidden[] = {
      {0x7F, 0x9F},     {0xAD, 0xAD},      {0x34F, 0x34F},   {0x61C, 0x61C},   {0x115F, 0x1160},
      {0x17B4, 0x17B5}, {0x180B, 0x180F},  {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F},
      {0x2800, 0x2800}, {0x3164, 0x3164},  {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB},
      {0xE000, 0xF8FF}, {0xE0000, 0xE0FFF}};
  constexpr char32_t kJoiner = 0x200D;  // of pictures that are several in one
  // The joiner lies within the range from 0x200B to 0x200F and has to be excepted, or pictures
  // joined by it would be refused.
  return letter != kJoiner && std::ranges::any_of(kHidden, [&](const auto& range) {
           return letter >= range.first && letter <= range.second;
         });
}

}  // namespace

// Lengths count characters, not bytes: "ü" is one, though it takes two bytes in UTF-8. Marks and
// line breaks count as well.
void RequireText(std::string_view text, int least, int most, bool mayHaveLines) {
  constexpr int kMostMarks = 4;  // no alphabet puts more on a letter
  constexpr int kMostBreaks = 30;
  int count = 0, marks = 0;
  Require(std::ranges::count(text, '\n') <= kMostBreaks, "the text has too many lines");
  for (size_t at = 0; at < text.size(); ++count) {
    const char32_t letter = engine::NextCharacter(text, at);
    // Below the space, only the line break can pass, and only where the caller allows lines; a tab
    // is refused everywhere.
    Require(letter != U'\uFFFD' && !IsHidden(letter) && (letter >= U' ' || (mayHaveLines && letter == U'\n')),
            "that is no text");
    // Counts marks in a row, and any other character starts again at 0. A letter with four marks
    // passes; a fifth is refused.
    marks = game::IsMark(letter) ? marks + 1 : 0;
    Require(marks <= kMostMarks, "nobody can read that");
  }
  Require(count >= least && count <= most, "the text is too short or too long");
}

void RequireName(std::string_view name, int least, int most) {
  RequireText(name, least, most);
  // A name that cleaning would change is refused, not mended, so players get exactly what they
  // typed or nothing.
  Require(name == game::CleanName(name, true), "names are letters, digits and a few signs");
  // With a least length of 0 the name may be empty, and an empty one has no letter to find.
  Require(least == 0 || game::HasLetterOrDigit(name), "nothing of that name can be read");
}

FEATURE(SocialUsers) {
  // Claims the name again at each entry. If somebody else has it by now, TakeName changes nothing,
  // and the profile keeps the name all the same.
  social.OnEnter([](Player& player) { TakeName(player.realm, player.id, player.Get<Profile>().name); });
  social.OnTell(TellSelf);
  social.OnTell(TellFriends);
  social.OnTell(TellGroups);
  social.OnTell(TellConversations);
  social.OnTell(TellStates);
  social.OnLeave([](Player& player) { TellWatchers(player, false); });
  social.EverySecond(TellOfNeighbours);
  social.Answer("user.nickname.change", Rename);
  social.Answer("user.avatar.change", ChangeFace);
  social.Answer("user.info", Search);
  social.Answer("user.recommend", Recommend);
  social.Answer("user.info.query", Query);
  social.Answer("user.info.list", QueryList);
  on.Deeds(UnlockFacesOfWorkers);
}

}  // namespace server
