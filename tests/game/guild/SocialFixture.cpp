// Friends, and the groups that the player is in.
#include "game/rules/ChatConst.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "server/Realm.h"
#include "server/social/Friendships.h"
#include "server/social/Groups.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

void PeopleOfClient(Facts& facts) {
  for (const LocalFriend& friendly : FriendDB::GetFriendList()) facts.Add("friend {}", friendly.friendUserID);
  for (const LocalGroup& group : GroupDB::GetJoinedGroupList()) {
    if (group.groupType == GroupType::WorldChannel) continue;
    facts.Add("group {}: {}, {}, owner {}, switches {} {}", group.groupID, group.groupName,
              group.introduction, group.ownerUserID, group.muteSwitch, group.inviteSwitch);
    for (const LocalGroupMember& member : GroupDB::GetGroupMemberListByGroupID(group.groupID))
      facts.Add("group {}: member {} with role {}", group.groupID, member.userID, member.roleLevel);
    for (const LocalGroupRole& role : GroupDB::GetGroupRoleList(group.groupID))
      facts.Add("group {}: role {} {}", group.groupID, role.roleId, role.roleName);
  }
}

void PeopleOfServer(server::Player& player, Facts& facts) {
  for (const int id : server::FriendsOf(player.realm, player.id)) facts.Add("friend {}", id);
  for (const server::Group& group : server::GroupsOf(player.realm, player.id)) {
    facts.Add("group {}: {}, {}, owner {}, switches {} {}", group.id, group.name, group.introduction,
              group.owner, int(group.isMuted), int(group.allMayInvite));
    for (const server::Group::Member& member : group.members)
      facts.Add("group {}: member {} with role {}", group.id, member.id, member.role);
    for (const server::Group::Role& role : group.roles)
      facts.Add("group {}: role {} {}", group.id, role.id, role.name);
  }
}

const FeatureFixture kPeople({.ofClient = PeopleOfClient, .ofServer = PeopleOfServer});

}  // namespace
}  // namespace game
