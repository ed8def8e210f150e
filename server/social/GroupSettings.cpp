// Founding a group, and what its leaders may change: looks, switches, roles and ranks.
#include "game/rules/Names.h"
#include "server/content/Settings.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Items.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

using game::GroupRoleType;
using game::GroupType;
using enum game::RolePowerType;

constexpr int kShortestClanName = 3, kLongestName = 24, kLongestText = 300, kLongestCode = 8;
// One bit for each power number from 0 through GroupInvite; were GroupInvite 5, the mask would be
// 63. A power numbered above it would fall outside, and UpdateRole would leave it as it is in each
// role.
constexpr int kAllPowers = (1 << (int(GroupInvite) + 1)) - 1;

// Three pairs of digits, or one of the badges. Games would download any other address.
bool IsEmblem(std::string_view emblem) {
  constexpr std::string_view kBadge = "local://clan_1_";
  // Without the badge prefix up to six digits pass, and so does an empty emblem, since it holds no
  // other sign. With the prefix, the number behind it has to lie between 1 and kClanBadges.
  if (!emblem.starts_with(kBadge))
    return emblem.size() <= 6 && emblem.find_first_not_of("0123456789") == emblem.npos;
  const int badge = PlayerId(emblem.substr(kBadge.size()));
  return badge >= 1 && badge <= game::kClanBadges;
}

// Names from before there was a rule for them stay. What is new has none yet.
void Rename(std::string& name, const std::string& wish, int shortest) {
  // An unchanged name skips the check, but an empty one doesn't: a new role starts with no name,
  // so wishing for none still meets the minimum of 1.
  if (wish != name || name.empty()) RequireName(wish, shortest, kLongestName);
  name = wish;
}

// The founder's default team name is taken without a check. Since it is made from group.founder,
// the founder has to be set before this is called.
void Rename(Group& group, const std::string& wish) {
  if (wish == game::TeamNameOf(std::to_string(group.founder)))
    group.name = wish;
  else
    Rename(group.name, wish, group.type == GroupType::Clan ? kShortestClanName : 0);
}

// Runs on a handler's own copy once all wishes are in it and before it is saved, so a refused
// value isn't stored. It looks at the whole group, not only at what has changed.
void Check(const Group& group) {
  RequireText(group.introduction, 0, kLongestText, true);
  RequireText(group.notice, 0, kLongestText, true);
  RequireText(group.language, 0, kLongestCode);
  Require(IsEmblem(group.emblem), "no such emblem");
  Require(group.entryRule >= 0 && group.entryRule <= Group::kOpenToAll && group.chapter >= 0, "no such rule");
}

// The result is a copy: what a caller changes in it lasts only once SaveGroup is called. Somebody
// outside the group has no role, so May refuses them as well.
Group Managed(Player& player, std::string_view id, game::RolePowerType power) {
  Group group = GetGroup(player.realm, id);
  Require(group.May(player.id, power), "no right");
  return group;
}

void PayForClan(Player& player) {
  Require(HasPassed(player, Gate::LaborUnion), "the level is too low", game::NetWorkErrorCode::StateError);
  const ws::CommonItemInfo& price = GameSettings().creategroupcost();
  PayItems(player, {{price.itemid(), price.itemcnt()}});
}

// Builds the group in memory and stores it through AddMember. The list of members has to be empty
// until then, because RequirePlace tells a founding from a joining by that. The price is taken
// last, after the name, the texts and the founder's place have been accepted.
Group Found(Player& player, const sdk::GroupInfo& wish) {
  const auto type = GroupType(wish.grouptype());
  Require(type == GroupType::Group || type == GroupType::Team || type == GroupType::Clan,
          "no such kind of group");
  Group group = NewGroup(player.realm, type);
  group.owner = group.founder = player.id;
  Rename(group, wish.groupname());
  group.introduction = wish.introduction();
  group.notice = wish.notification();
  group.emblem = wish.faceurl();
  group.language = wish.lang();
  // Only a clan chooses who may enter; the others are open whatever the request says.
  group.entryRule = type == GroupType::Clan ? wish.needverification() : Group::kOpenToAll;
  group.chapter = wish.pvelimit();
  group.allMayInvite = wish.inviteswitch() != 0;
  Check(group);
  AddMember(player.realm, group, player.id, GroupRoleType::GroupOwner);
  if (type == GroupType::Clan) PayForClan(player);
  return group;
}

void Create(Player& player, const sdk::CreateGroupReq& request, sdk::CreateGroupResp& reply) {
  Realm& realm = player.realm;
  Require(request.initmemberlist_size() <= game::kClanMemberLimit, "too many at once");
  // When JoinTeamOf succeeds for a guest, no team is founded and the reply stays as it was.
  if (GroupType(request.groupinfo().grouptype()) == GroupType::Team)
    for (const sdk::GroupAddMemberInfo& guest : request.initmemberlist())
      if (JoinTeamOf(realm, ReadPlayerId(realm, guest.userid()), player.id)) return;
  Group group = Found(player, request.groupinfo());
  std::vector<int> guests;
  // The kind decides what happens to those on the list. Friends go straight into a chat group,
  // guests of a team are only invited once it has been announced, and a clan refuses anyone
  // besides the founder, whose own id is skipped.
  for (const sdk::GroupAddMemberInfo& first : request.initmemberlist()) {
    const int id = ReadPlayerId(realm, first.userid());
    if (id == player.id) continue;
    if (group.type == GroupType::Team) {
      guests.push_back(id);
      continue;
    }
    Require(group.type == GroupType::Group && AreFriends(realm, player.id, id), "they have to be invited");
    AddMember(realm, group, id);
  }

  // Filled only now, because Info counts the members: a founder with two friends makes three.
  sdk::GroupCreatedTips tips;
  *tips.mutable_group() = *reply.mutable_groupinfo() = group.Info();
  for (const int id : group.MemberIds()) *tips.add_memberlist() = group.MemberInfo(realm, id);
  NotifyMembers(realm, group, sdk::GroupCreatedNotification, tips);
  PostToGroup(realm, player.id, group, "", sdk::GroupCreatedNotification);
  for (const int guest : guests) Invite(realm, group, player.id, guest);
}

// An empty text leaves what there is; but who gives the name, gives the introduction with it.
void SetInfo(Player& player, const sdk::SetGroupInfoReq& request) {
  const sdk::GroupInfoForSet& wish = request.groupinfoforset();
  Group group = Managed(player, wish.groupid(), GroupModInfo);
  if (!wish.groupname().empty()) Rename(group, wish.groupname());
  for (const auto& [text, value] : {std::pair{&group.introduction, &wish.introduction()},
                                    {&group.notice, &wish.notification()},
                                    {&group.emblem, &wish.faceurl()},
                                    {&group.language, &wish.lang()}})
    if (!value->empty()) *text = *value;
  if (!wish.groupname().empty()) group.introduction = wish.introduction();
  // These numbers come in wrappers that can be absent, so a 0 that was sent is applied, while a
  // missing one leaves the old value.
  if (wish.has_needverification()) group.entryRule = wish.needverification().value();
  if (wish.has_pvelimit()) group.chapter = wish.pvelimit().value();
  Check(group);
  SaveGroup(player.realm, group);
  sdk::GroupInfoSetTips tips;
  *tips.mutable_group() = group.Info();
  NotifyMembers(player.realm, group, sdk::GroupInfoSetNotification, tips);
  PostToGroup(player.realm, player.id, group, "", sdk::GroupInfoSetNotification);
}

// Field and notification are fixed at compile time, so each registered switch is a function of its
// own.
template <bool Group::*which, int notification>
void Switch(Player& player, const sdk::GroupSwitchReq& request) {
  Group group = Managed(player, request.groupid(), GroupModInfo);
  group.*which = request.switch_() != 0;
  SaveGroup(player.realm, group);
  NotifyMembers(player.realm, group, notification,
                sdk::GroupSwitchTips({.groupid = std::to_string(group.id), .switch_ = group.*which}));
}

// --- Ranks ---

// Sends the player their groups anew after a change of role: members who may answer applications see them.
void TellApplications(Realm& realm, int id) {
  if (!FindNeighbour(id)) TellGroups(realm.GetPlayer(id));
}

// Asks for the owner by group.owner rather than for a power, so no role can carry this right. The
// heir has to be another present member, because HandOver relies on it.
void Transfer(Player& player, const sdk::TransferGroupOwnerReq& request) {
  Group group = GetGroup(player.realm, request.groupid());
  const int heir = PlayerId(request.newowneruserid());
  Require(group.owner == player.id, "no right");
  Require(heir != player.id && group.Has(heir), "they are no other member");
  HandOver(player.realm, group, heir);
}

void SetRank(Player& player, const sdk::SetGroupMemberInfoReq& request) {
  Group group = Managed(player, request.groupid(), GroupMangeMemberChange);
  const int id = PlayerId(request.userid()), role = request.rolelevel().value();
  Require(game::FindRow(group.roles, &Group::Role::id, role), "no such role");
  // Outranks is strict and is asked twice, for the present role and for the new one. So nobody
  // changes their own role, a deputy can't touch another deputy, and even the owner can't hand out
  // ownership here. A target outside the group has role 0, which nobody outranks.
  Require(group.Outranks(player.id, group.RoleOf(id)) && group.Outranks(player.id, role),
          "only below the own rank");
  if (group.RoleOf(id) == role) return;
  group.SetRole(id, role);
  SaveGroup(player.realm, group);
  sdk::GroupMemberInfoSetTips tips;
  sdk::MemberRoleUpdateMsg notice;
  *tips.mutable_groupid() = *notice.mutable_groupid() = std::to_string(group.id);
  *tips.mutable_changeduser() = *notice.mutable_changeuser() = group.MemberInfo(player.realm, id);
  NotifyMembers(player.realm, group, sdk::GroupMemberInfoSetNotification, tips);
  PostToGroup(player.realm, player.id, group, notice.SerializeAsString(),
              game::Constant::MemberRoleUpdateNotification);
  TellApplications(player.realm, id);
}

template <class Tips>
void SaveRole(Realm& realm, const Group& group, int role, int notification) {
  SaveGroup(realm, group);
  Tips tips;
  tips.set_groupid(std::to_string(group.id));
  *tips.mutable_roleinfo() = group.RoleInfo(role);
  NotifyMembers(realm, group, notification, tips);
}

void AddRole(Player& player, const sdk::GroupRoleAddReq& request) {
  Group group = Managed(player, request.groupid(), GroupModRole);
  // The three roles from Blank count towards the limit too.
  Require(std::ssize(group.roles) < game::kClanRoleLimit, "too many roles");
  // New roles go to the end of the list, so the last one has the highest number: the first added
  // gets GroupCustom, the second GroupCustom + 1.
  const int id = std::max(GroupRoleType::GroupCustom, group.roles.back().id + 1);
  Rename(group.roles.emplace_back(id).name, request.rolename(), 1);
  SaveRole<sdk::GroupRoleAddedTips>(player.realm, group, id, sdk::GroupRoleAddedNotification);
}

void UpdateRole(Player& player, const sdk::GroupRoleUpdateReq& request) {
  Group group = Managed(player, request.groupid(), GroupModRole);
  const sdk::RoleInfo& wish = request.roleinfo();
  const auto role = std::ranges::find(group.roles, wish.roleid(), &Group::Role::id);
  Require(role != group.roles.end(), "no such role");
  // The owner is let through separately, because they don't outrank their own role and couldn't
  // rename it otherwise.
  Require(group.owner == player.id || group.Outranks(player.id, role->id), "only below the own rank");
  // The game has words for the usual ones.
  Rename(role->name, wish.rolename(), role->id < GroupRoleType::GroupCustom ? 0 : 1);
  // Nobody gives a power that they lack, and the owner keeps all.
  const auto own = int(group.RoleInfo(group.RoleOf(player.id)).basepower()) & kAllPowers;
  // Bits within the editor's own powers follow the wish, the others stay as they were. With own
  // 0110, a wish of 0011 and present powers 1001, the result is 1011: bit 1 is given, while bits 0
  // and 3 stay though the editor lacks them.
  if (role->id != GroupRoleType::GroupOwner)
    role->powers = int(wish.basepower() & own) | (role->powers & ~own);
  SaveRole<sdk::GroupRoleUpdateTips>(player.realm, group, role->id, sdk::GroupRoleUpdateNotification);
}

}  // namespace

// The caller's group is changed too. The heir has to be a member, since SetRole does nothing for
// others, and must not be the owner already: the second SetRole would then make the new owner a
// plain member.
void HandOver(Realm& realm, Group& group, int heir) {
  const int former = std::exchange(group.owner, heir);
  group.SetRole(heir, GroupRoleType::GroupOwner);
  group.SetRole(former, GroupRoleType::GroupMember);
  SaveGroup(realm, group);
  sdk::GroupOwnerTransferredTips tips({.groupid = std::to_string(group.id)});
  *tips.mutable_opuser() = group.MemberInfo(realm, former);
  *tips.mutable_newgroupowner() = group.MemberInfo(realm, heir);
  NotifyMembers(realm, group, sdk::GroupOwnerTransferredNotification, tips);
  PostToGroup(realm, heir, group, "", sdk::GroupOwnerTransferredNotification);
  // Comes after SaveGroup, because TellGroups reads the groups from the store and has to find both
  // new roles there.
  for (const int id : {former, heir}) TellApplications(realm, id);
}

FEATURE(GroupSettings) {
  social.Answer("group.create", Create);
  social.Answer("group.set.info", SetInfo);
  social.Answer("group.mute.switch", Switch<&Group::isMuted, sdk::MuteSwitchGroupNotification>);
  social.Answer("group.invite.switch", Switch<&Group::allMayInvite, sdk::InviteSwitchGroupNotification>);
  social.Answer("group.recommend.switch",
                Switch<&Group::isRecommended, sdk::RecommendSwitchGroupNotification>);
  social.Answer("group.transfer", Transfer);
  social.Answer("group.member.info.set", SetRank);
  social.Answer("group.role.add", AddRole);
  social.Answer("group.role.update", UpdateRole);
}

}  // namespace server
