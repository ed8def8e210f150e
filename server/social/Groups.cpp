/*
 * Keeps the groups of the world, decides who may be in them, and answers the game's questions
 * about them. Stored leads to the rows and first sets up the initial clans where that is still
 * due; FindGroup builds on it and hands out a copy of one group, without the members whose
 * accounts are gone. A change to such a copy lasts only once SaveGroup is called, which also marks
 * the group for the search index in Listed. Membership is kept twice, in the group and in the
 * player's Memberships, so joining and leaving go through AddMember and RemoveMember, which write
 * both.
 */
#include "server/social/Groups.h"

#include "server/content/Content.h"
#include "server/features/ClanHelp.h"
#include "server/features/Features.h"
#include "server/features/Leagues.h"
#include "server/neighbours/Strangers.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"
#include "server/social/Manners.h"

namespace server {
namespace {

using game::Constant;
using game::GroupRoleType;
using game::GroupType;
using enum game::RolePowerType;

constexpr int kWorldId = 1000;  // those of the first clans are below, all others above
constexpr int kMostGroups = 20, kMostListed = 20;

struct FirstClan {
  static constexpr auto kSheet = "clans";
  int id = 0;
  std::string name, emblem, language, introduction;
  int entryRule = 0;
  FIELDS(id, name, emblem, language, introduction, entryRule)
};

struct GroupBook {
  int lastId = 0;         // 0 until the first clans are founded; none is given twice
  bool hasGrown = false;  // people from further off have joined those clans
  FIELDS(lastId, hasGrown)
};
// The world has such a row for each player who is in any.
struct Memberships {
  std::vector<int> groups;
  FIELDS(groups)
};

// Each power becomes the bit with its number: powers 1 and 3 give 1010 in binary, which is 10.
constexpr int Powers(std::initializer_list<game::RolePowerType> powers) {
  int bits = 0;
  for (const auto power : powers) bits |= 1 << int(power);
  return bits;
}

// The order of the roles matters: the founding code takes them by position, 0 for the leader, 1
// for the deputy and 2 for the rest. Members, owner and founder are left to the caller.
Group Blank(int id, GroupType type) {
  constexpr int kDeputy =
      Powers({GroupMangeApplication, GroupMangeKick, GroupMangeMemberChange, GroupModInfo, GroupInvite});
  return {.id = id,
          .type = type,
          .founded = Now(),
          .roles = {{GroupRoleType::GroupOwner, "", kDeputy | Powers({GroupModRole})},
                    {GroupRoleType::GroupManager, "", kDeputy},
                    {GroupRoleType::GroupMember, "", 0}}};
}

template <class Change>
void EditMemberships(Realm& realm, int player, Change change) {
  auto rows = realm.World().RowsOf<Memberships>();
  Memberships memberships = rows.Find(player).value_or(Memberships());
  change(memberships.groups);
  rows.Put(player, memberships);
}

// The highest level leads, and the next is the deputy.
void FoundFirstClans(Realm& realm) {
  // From here on Stored sees a number other than 0 and doesn't found the clans again. The next new
  // group gets 1001, as NewGroup counts up first.
  realm.World().Edit<GroupBook>().lastId = kWorldId;
  std::vector<Neighbour> neighbours = AllNeighbours();
  std::ranges::stable_sort(neighbours, std::greater(), &Neighbour::level);
  for (const FirstClan& row : Rows<FirstClan>()) {
    Group clan = Blank(row.id, GroupType::Clan);
    engine::CopyFields(row, clan);
    for (const Neighbour& neighbour : neighbours) {
      if (neighbour.clan != row.id) continue;
      // The number of members so far picks the role: the first gets the role at position 0, the
      // second that at 1, and from the third on min holds it at 2. This follows the levels only
      // because the neighbours were sorted before.
      clan.members.push_back({neighbour.id, clan.roles[std::min<size_t>(clan.members.size(), 2)].id, Now()});
      EditMemberships(realm, neighbour.id, [&](std::vector<int>& groups) { groups.push_back(row.id); });
    }
    // A clan in the sheet without any neighbour makes at throw here, so each row needs at least
    // one.
    clan.owner = clan.founder = clan.members.at(0).id;
    realm.World().RowsOf<Group>().Put(clan.id, clan);
  }
}

// So that there is somebody about at all hours, and room for more. A clan that has got another leader
// meanwhile chooses for itself.
void GrowFirstClans(Realm& realm) {
  realm.World().Edit<GroupBook>().hasGrown = true;
  auto clans = realm.World().RowsOf<Group>();
  for (const FirstClan& row : Rows<FirstClan>()) {
    std::optional<Group> clan = clans.Find(row.id);
    // An owner who is no neighbour means that the clan has passed to somebody else, and it is left
    // alone, as is one that is no longer stored.
    if (!clan || !FindNeighbour(clan->owner)) continue;
    for (const int id : StrangersIn(row.id)) {
      // Strangers fill a clan to half its limit at most: with a limit of 50, the 25th member would
      // be the last one added.
      if (clan->Has(id) || std::ssize(clan->members) >= game::kClanMemberLimit / 2) continue;
      clan->members.push_back({id, GroupRoleType::GroupMember, Now()});
      EditMemberships(realm, id, [&](std::vector<int>& groups) { groups.push_back(row.id); });
    }
    clans.Put(row.id, *clan);
  }
}

// One of those further off. It is stored, and listed, once somebody has joined it.
std::optional<Group> MakeStrangeClan(int id) {
  // Made afresh on each call until it is stored, and its members get no Memberships rows here. A
  // description without members means that there is no such clan.
  const StrangeClan made = DescribeStrangeClan(id);
  if (made.members.empty()) return {};
  Group clan = Blank(id, GroupType::Clan);
  clan.name = made.name;
  clan.emblem = made.emblem;
  clan.language = "en";
  clan.owner = clan.founder = made.members.front();
  for (const int member : made.members)
    clan.members.push_back({member, clan.roles[std::min<size_t>(clan.members.size(), 2)].id, Now()});
  return clan;
}

// Each clan and team without its members: a search reads only those that it finds.
struct Listed {
  std::map<int, Group> groups;
  // Has no value until the first search has read all rows; SaveGroup marks changes only after
  // that.
  std::optional<std::set<int>> changed;  // since the last search, if there was any

  void Add(Group group) {
    // Chat groups stay out, so no search finds them. The inviters remain in the entry, because the
    // searches for invitations test them.
    if (group.type != GroupType::Clan && group.type != GroupType::Team) return;
    group.members.clear();
    group.applications.clear();
    groups[group.id] = std::move(group);
  }
};

auto Stored(Realm& realm) {
  // Founding has to come before growing, which looks the clans up by their rows. A new world does
  // both in one call; later calls find lastId and hasGrown set and go straight to the rows. Code
  // that reads groups or Memberships has to pass here first.
  if (realm.World().Get<GroupBook>().lastId == 0) realm.Do([&] { FoundFirstClans(realm); });
  if (!realm.World().Get<GroupBook>().hasGrown) realm.Do([&] { GrowFirstClans(realm); });
  return realm.World().RowsOf<Group>();
}

// Accounts are deleted without a word to their groups.
void ForgetTheGone(Realm& realm, Group& group) {
  // Gone is whoever is neither a neighbour nor a player of the realm. Only the caller's copy
  // changes; the store follows when that copy is saved.
  const auto isGone = [&](const auto& one) { return !FindNeighbour(one.id) && !realm.HasPlayer(one.id); };
  std::erase_if(group.members, isGone);
  std::erase_if(group.applications, isGone);
  if (group.members.empty() || group.Has(group.owner)) return;
  // The lowest role number leads next, and among equals whoever stands first in the list. An empty
  // group has returned before this, because min_element would have nobody to point to.
  group.owner = std::ranges::min_element(group.members, {}, &Group::Member::role)->id;
  group.SetRole(group.owner, GroupRoleType::GroupOwner);
}

void AddMembers(Realm& realm, const Group& group, game::Repeated<sdk::GroupMemberFullInfo>& list) {
  for (const int id : group.MemberIds()) *list.Add() = group.MemberInfo(realm, id);
}

void AddApplications(Player& player, game::Repeated<sdk::GroupRequest>& list) {
  for (const Group& group : GroupsOf(player.realm, player.id))
    if (group.May(player.id, GroupMangeApplication))
      for (const Group::Application& application : group.applications)
        *list.Add() = group.RequestInfo(player.realm, application);
}

// --- Questions ---

// All kinds, whichever was asked for: the game claims "clan" for its teams too.
void ListJoined(Player& player, const sdk::GetJoinedGroupListReq&, sdk::GetJoinedGroupListResp& reply) {
  // The world channel has no entry in Memberships, so it is put in front separately.
  reply.set_errcode(Constant::Success);
  *reply.add_grouplist() = WorldChannel().Info();
  for (const Group& group : GroupsOf(player.realm, player.id)) *reply.add_grouplist() = group.Info();
}

void ListMembers(Player& player, const sdk::MemberListByPageReq& request, sdk::MemberListByPageResp& reply) {
  const Group group = GetGroup(player.realm, request.groupid());
  Require(group.Has(player.id), "no member");
  const int count = int(group.members.size());
  // Pages count from 1, and a page or limit below 1 is taken as 1. With 45 members and a limit of
  // 20, page 3 runs from index 40 to 44, and the total is (45 + 19) / 20 = 3 pages; page 4 would
  // be empty.
  const int page = std::max(1, request.pagination().page());
  const int size = std::clamp(request.pagination().limit(), 1, game::kClanMemberLimit);
  for (int i = (page - 1) * size; i < std::min(count, page * size); ++i)
    *reply.add_memberlist() = group.MemberInfo(player.realm, group.members[i].id);
  reply.set_errcode(Constant::Success);
  reply.set_groupid(std::to_string(group.id));
  sdk::Pagination& pages = *reply.mutable_pagination();
  pages.set_page(page);
  pages.set_limit(size);
  pages.set_total(count);
  pages.set_totalpage((count + size - 1) / size);
}

void ListApplications(Player& player, const sdk::GetGroupApplicationListReq&,
                      sdk::GetGroupApplicationListResp& reply) {
  reply.set_errcode(Constant::Success);
  AddApplications(player, *reply.mutable_grouprequestlist());
}

// A chat group shows itself only to its members.
void Show(Player& player, const sdk::GetGroupsInfoReq& request, sdk::GetGroupsInfoResp& reply) {
  const std::optional<Group> group = FindGroup(player.realm, PlayerId(request.groupid()));
  // A missing group and a chat group of others leave the same untouched reply, without Success.
  if (!group || (group->type == GroupType::Group && !group->Has(player.id))) return;
  reply.set_errcode(Constant::Success);
  *reply.mutable_groupinfo() = group->Info();
  AddMembers(player.realm, *group, *reply.mutable_memberlist());
}

// As many as a list shows. `fits` has to go without the members.
template <class Fits>
std::vector<Group> FindGroups(Realm& realm, GroupType type, const Fits& fits) {
  Listed& listed = realm.Shared<Listed>();
  if (!listed.changed)
    for (const auto& [id, group] : Stored(realm).Read()) listed.Add(group);
  // The exchange leaves an empty set behind, so from now on SaveGroup has somewhere to mark
  // changes. Erasing before looking up drops the groups that are no longer stored.
  for (const int id : std::exchange(listed.changed, std::set<int>()).value_or(std::set<int>())) {
    listed.groups.erase(id);
    if (const auto group = Stored(realm).Find(id)) listed.Add(*group);
  }
  std::vector<Group> found;
  for (const auto& [id, entry] : listed.groups) {
    if (std::ssize(found) == kMostListed) break;
    if (entry.type != type || !fits(entry)) continue;
    // Only a hit is read in full. It can still yield nothing when all its members are gone, and
    // then doesn't count towards the limit.
    if (auto group = FindGroup(realm, id)) found.push_back(*std::move(group));
  }
  return found;
}

// Those that invite the player come first, then those in which a friend is, with the friend's name.
template <GroupType type>
void RecommendGroups(Player& player, const sdk::RecommendGroupsReq&, sdk::RecommendGroupsResp& reply) {
  reply.set_errcode(Constant::Success);
  // Holds the player's own groups at first, then what the first two steps put into the reply. As
  // fits captures it by reference, each later step skips what the earlier ones listed.
  std::set<int> known;
  for (const Group& own : GroupsOf(player.realm, player.id)) known.insert(own.id);
  const auto invites = [&](const Group& group) { return group.inviters.contains(player.id); };
  for (const Group& group : FindGroups(player.realm, type, invites)) {
    known.insert(group.id);
    *reply.add_groupinfolist() = group.Info();
  }
  const auto fits = [&](const Group& group) { return group.isRecommended && !known.contains(group.id); };
  for (const int id : FriendsOf(player.realm, player.id)) {
    if (FindNeighbour(id)) continue;
    for (const Group& group : GroupsOf(player.realm, id)) {
      if (group.type != type || !fits(group)) continue;
      known.insert(group.id);
      sdk::GroupInfo& info = *reply.add_groupinfolist();
      info = group.Info();
      info.set_ex(GetPerson(player.realm, id).name);
    }
  }
  for (const Group& group : FindGroups(player.realm, type, fits)) *reply.add_groupinfolist() = group.Info();
}

// What counts in a search: founders and seekers type blanks that the name doesn't have.
std::string LettersOf(std::string text) {
  // "Red Foxes!" becomes "redfoxes". Bytes from 0x80 up are kept, as they make up the letters
  // outside ASCII in UTF-8. Taking signs as unsigned char keeps them in the range that isalnum and
  // tolower accept.
  std::erase_if(text, [](unsigned char sign) { return sign < 0x80 && !std::isalnum(sign); });
  std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
  return text;
}

void SearchGroups(Player& player, const sdk::SearchGroupsReq& request, sdk::SearchGroupsResp& reply) {
  reply.set_grouptype(request.grouptype());
  const auto type = GroupType(request.grouptype());
  if (type != GroupType::Clan && type != GroupType::Team) return;
  const std::string word = LettersOf(request.keyword());
  const int id = PlayerId(request.keyword());
  const auto fits = [&](const Group& group) {
    // A keyword can be an id or part of a name. One made of ASCII signs alone leaves an empty
    // word, which find would see in each name, so that is ruled out first.
    return group.id == id || (!word.empty() && LettersOf(group.name).find(word) != std::string::npos);
  };
  for (const Group& group : FindGroups(player.realm, type, fits)) *reply.add_groupinfolist() = group.Info();
}

}  // namespace

// --- A group ---

std::vector<int> Group::MemberIds() const {
  std::vector<int> ids;
  for (const Member& member : members) ids.push_back(member.id);
  return ids;
}

// A result of 0 stands for no member, and Outranks counts on that.
int Group::RoleOf(int player) const {
  const Member* member = game::FindRow(members, &Member::id, player);
  return member ? member->role : 0;
}

// Leaves the field owner alone, so whoever names a new owner has to set both. A player who is no
// member changes nothing.
void Group::SetRole(int player, int role) {
  for (Member& member : members)
    if (member.id == player) member.role = role;
}

bool Group::May(int player, game::RolePowerType power) const {
  const Role* role = game::FindRow(roles, &Role::id, RoleOf(player));
  // The switch adds the right to invite to each role, even to the plain member's with its 0
  // powers. Whoever isn't in the group has no role and gains nothing from it.
  return role && (role->powers & Powers({power}) || (power == GroupInvite && allMayInvite));
}

bool Group::Outranks(int player, int role) const {
  // A role that the group has added stands between the deputies and the plain members.
  const auto rank = [](int id) {
    // Lower numbers rank higher. All added roles share one rank, so their holders can't outrank
    // each other.
    return id >= GroupRoleType::GroupCustom ? GroupRoleType::GroupMember - 1 : id;
  };
  return RoleOf(player) != 0 && rank(RoleOf(player)) < rank(role);
}

sdk::GroupInfo Group::Info() const {
  sdk::GroupInfo info({.groupid = std::to_string(id),
                       .groupname = name,
                       .notification = notice,
                       .introduction = introduction,
                       .faceurl = emblem,
                       .owneruserid = std::to_string(owner),
                       .createtime = uint32_t(founded),
                       .membercount = uint32_t(members.size()),
                       .creatoruserid = std::to_string(founder),
                       .grouptype = int(type),
                       .needverification = entryRule,
                       .muteswitch = isMuted,
                       .inviteswitch = allMayInvite,
                       .recommendswitch = isRecommended,
                       .lang = language,
                       .pvelimit = chapter});
  for (const Role& role : roles) *info.mutable_grouprole()->add_roleinfo() = RoleInfo(role.id);
  return info;
}

sdk::RoleInfo Group::RoleInfo(int roleId) const {
  sdk::RoleInfo info;
  info.set_roleid(roleId);
  if (const Role* role = game::FindRow(roles, &Role::id, roleId)) {
    info.set_rolename(role->name);
    info.set_basepower(role->powers);
  }
  return info;
}

sdk::GroupMemberFullInfo Group::MemberInfo(Realm& realm, int player) const {
  sdk::GroupMemberFullInfo info;
  info.set_groupid(std::to_string(id));
  *info.mutable_userinfo() = UserOf(realm, player);
  if (const Member* member = game::FindRow(members, &Member::id, player)) {
    *info.add_roleinfos() = RoleInfo(member->role);
    info.set_jointime(int(member->joined));
  }
  return info;
}

sdk::GroupRequest Group::RequestInfo(Realm& realm, const Application& application) const {
  sdk::GroupRequest request;
  *request.mutable_userinfo() = UserOf(realm, application.id);
  *request.mutable_groupinfo() = Info();
  request.set_reqmsg(application.text);
  request.set_reqtime(uint32_t(application.time));
  return request;
}

// --- All of them ---

Group WorldChannel() { return {.id = kWorldId, .type = GroupType::WorldChannel, .name = "World"}; }

Group NewGroup(Realm& realm, GroupType type) {
  // Called for its effect: in a new world it sets lastId to 1000. Without it the count would start
  // at 1, and Stored would take the first clans for founded.
  Stored(realm);
  return Blank(++realm.World().Edit<GroupBook>().lastId, type);
}

std::optional<Group> FindGroup(Realm& realm, int id) {
  if (id == kWorldId) return WorldChannel();
  std::optional<Group> group = Stored(realm).Find(id);
  // A stored clan goes before the described one, so what has changed since somebody joined it is
  // kept.
  if (!group) group = MakeStrangeClan(id);
  if (group) ForgetTheGone(realm, *group);
  return group && !group->members.empty() ? group : std::nullopt;
}

Group GetGroup(Realm& realm, std::string_view id) {
  const std::optional<Group> group = FindGroup(realm, PlayerId(id));
  Require(group.has_value(), "there is no such group");
  return *group;
}

std::vector<Group> GroupsOf(Realm& realm, int player) {
  // Founding and growing the first clans write Memberships too, so this has to run before the row
  // is read.
  Stored(realm);
  const Memberships memberships = realm.World().RowsOf<Memberships>().Find(player).value_or(Memberships());
  std::vector<Group> groups;
  for (const int id : memberships.groups)
    if (std::optional<Group> group = FindGroup(realm, id)) groups.push_back(*std::move(group));
  return groups;
}

void SaveGroup(Realm& realm, const Group& group) {
  // Saving a group without members erases its row. The mark for the search is set in either case,
  // so the index drops the group too.
  if (group.members.empty())
    Stored(realm).Erase(group.id);
  else
    Stored(realm).Put(group.id, group);
  if (auto& changed = realm.Shared<Listed>().changed) changed->insert(group.id);
}

// --- Members ---

void RequirePlace(Realm& realm, const Group& group, int player) {
  Require(!group.Has(player), "a member already", Constant::PlayerJoinedAnotherGroup);
  const std::vector<Group> joined = GroupsOf(realm, player);
  const int most = group.type == GroupType::Group ? kMostGroups : 1;
  const auto isInTheWay = [&](const Group& other) {
    // A lonely team doesn't keep a player from joining another, but does keep them from founding
    // one: a group with no members yet is one being founded.
    return other.type == group.type && (group.members.empty() || !other.IsLonelyTeam());
  };
  Require(std::ranges::count_if(joined, isInTheWay) < most, "in another group of that kind",
          Constant::PlayerJoinedAnotherGroup);
  Require(std::ssize(group.members) < game::kClanMemberLimit, "the group is full",
          Constant::GroupReachedMemberLimit);
}

void AddMember(Realm& realm, Group& group, int player, int role) {
  // Comes first, so a refusal leaves the group as it was. After it the caller's copy gets the
  // member too, and an invitation of theirs is used up.
  RequirePlace(realm, group, player);
  group.members.push_back({player, role, Now()});
  group.inviters.erase(player);
  SaveGroup(realm, group);
  EditMemberships(realm, player, [&](std::vector<int>& groups) { groups.push_back(group.id); });
  TakeSeat(realm, player, group);
  Player& member = realm.GetPlayer(player);
  TellConversations(member);
  if (group.type != GroupType::Clan) return;
  // The profile names the clan once more; RemoveMember sets it back to 0.
  member.Edit<Profile>().clan = group.id;
  Did(member, {Verb::JoinedClan, group.id});
}

void RemoveMember(Realm& realm, Group& group, int player) {
  // Has to come first, while the player is still in the clan and their profile still names it.
  if (group.type == GroupType::Clan) SettleWithClan(realm.GetPlayer(player));
  std::erase_if(group.members, [&](const Group::Member& member) { return member.id == player; });
  // If the owner leaves, the field owner still names them, and the next FindGroup picks another
  // through ForgetTheGone.
  SaveGroup(realm, group);
  EditMemberships(realm, player, [&](std::vector<int>& groups) { std::erase(groups, group.id); });
  Player& former = realm.GetPlayer(player);
  if (group.type == GroupType::Clan) {
    former.Edit<Profile>().clan = 0;
    TellStandings(former);  // without the clans' league
    ClosePleasOf(realm, group, player);
  }
  TellConversations(former);
}

void Admit(Realm& realm, Group& group, int player) {
  // A neighbour who comes is there, whatever their hours.
  for (const int id : group.MemberIds())
    if (FindNeighbour(player)) Approach(realm, player, id);
  // Has to come before the messages are made: MemberInfo takes the role and joining time from the
  // list of members, and NotifyMembers then reaches the newcomer as well.
  AddMember(realm, group, player);
  sdk::MemberEnterTips tips({.groupid = std::to_string(group.id), .grouptype = int(group.type)});
  *tips.mutable_entrantuser() = group.MemberInfo(realm, player);
  NotifyMembers(realm, group, sdk::MemberEnterNotification, tips);
  for (const int id : group.MemberIds()) {
    if (id == player) continue;
    Introduce(realm, id, player);
    Introduce(realm, player, id);
  }
  sdk::MemberEnterMsg notice({.groupid = tips.groupid()});
  *notice.mutable_entrantuser() = tips.entrantuser();
  PostToGroup(realm, player, group, notice.SerializeAsString(), sdk::MemberEnterNotification);
}

void NotifyMembers(Realm& realm, const Group& group, int type, const google::protobuf::MessageLite& detail) {
  for (const int id : group.MemberIds()) Notify(realm, id, "group.notification", type, detail);
}

void TellInvited(Realm& realm, const Group& group, int guest) {
  const auto inviter = group.inviters.find(guest);
  // Nothing is sent when the guest has no invitation, or when the one who invited them can't be
  // found.
  if (inviter == group.inviters.end() || !FindPerson(realm, inviter->second)) return;
  sdk::BeInvitedToGroupTips tips;
  *tips.mutable_group() = group.Info();
  *tips.mutable_fromuser() = UserOf(realm, inviter->second);
  Notify(realm, guest, "group.notification", sdk::MemberBeInvitedToGroupNotification, tips);
}

void TellGroups(Player& player) {
  sdk::SyncGroupResp sync;
  *sync.add_grouplist()->mutable_groupinfo() = WorldChannel().Info();
  for (const Group& group : GroupsOf(player.realm, player.id)) {
    sdk::GroupListInfo& entry = *sync.add_grouplist();
    *entry.mutable_groupinfo() = group.Info();
    AddMembers(player.realm, group, *entry.mutable_memberlist());
  }
  AddApplications(player, *sync.mutable_groupmanagerequestlist());
  player.PushSocial("topic.group.sync", sync);
  // Only a notification lights the red dot.
  for (const sdk::GroupRequest& request : sync.groupmanagerequestlist()) {
    sdk::JoinGroupApplicationTips tips;
    *tips.mutable_grouprequest() = request;
    Notify(player.realm, player.id, "group.notification", sdk::JoinGroupApplicationNotification, tips);
  }
  // The game keeps invitations only while it runs.
  const auto invites = [&](const Group& group) { return group.inviters.contains(player.id); };
  // Chat groups are left out here, as the search index holds none.
  for (const GroupType type : {GroupType::Team, GroupType::Clan})
    for (const Group& group : FindGroups(player.realm, type, invites))
      TellInvited(player.realm, group, player.id);
}

FEATURE(Groups) {
  Rows<FirstClan>();
  social.Answer("group.joined.list", ListJoined);
  social.Answer("group.member.list.by.page", ListMembers);
  social.Answer("group.application.list", ListApplications);
  social.Answer("group.info", Show);
  // One template serves both requests; the kind follows from the request's name, not from its
  // content.
  social.Answer("group.recommend.clan", RecommendGroups<GroupType::Clan>);
  social.Answer("group.recommend.bt", RecommendGroups<GroupType::Team>);
  social.Answer("group.search", SearchGroups);
}

}  // namespace server
