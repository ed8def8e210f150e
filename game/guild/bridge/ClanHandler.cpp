/*
 * Answers questions about the player's clan and world channel from GroupDB. Nothing is kept here:
 * each call looks the group up again, and the member and role queries first get the clan's id
 * through ClanId.
 */
#include "game/guild/bridge/ClanHandler.h"

#include "game/guild/bridge/VMTransfer.h"
#include "game/socialsdk/groups/GroupDB.h"

namespace game {
namespace {

// Empty outside a clan: nothing is stored under that.
std::string ClanId() { return ClanHandler::GetLocalClan().value_or(LocalGroup()).groupID; }

}  // namespace

std::optional<LocalGroup> ClanHandler::GetLocalClan() {
  return GroupDB::GetJoinedGroupByType(GroupType::Clan);
}

std::optional<LocalGroup> ClanHandler::GetLocalWorldGroup() {
  return GroupDB::GetJoinedGroupByType(GroupType::WorldChannel);
}

int ClanHandler::GetMemberRole(const std::string& userId) {
  const std::optional<LocalGroupMember> member = GroupDB::GetGroupMemberInfo(ClanId(), userId);
  return member ? member->roleLevel : GroupRoleType::GroupMember;
}

std::optional<LocalGroupRole> ClanHandler::GetMemberRoleData(const std::string& userId) {
  // For a user who isn't a member, GetMemberRole falls back to GroupMember, so this looks up the
  // plain member's role instead of returning nothing at once.
  return GroupDB::GetGroupRole(ClanId(), GetMemberRole(userId));
}

std::vector<LocalGroupRole> ClanHandler::GetGroupRoles() { return GroupDB::GetGroupRoleList(ClanId()); }

std::optional<ws::UserInfo> ClanHandler::MemberIsInClan(const std::string& userId) {
  const std::optional<LocalGroupMember> member = GroupDB::GetGroupMemberInfo(ClanId(), userId);
  if (!member) return {};
  // Two conversions in a row: the inner one takes the stored member, the outer one turns its
  // result into UserInfo.
  return VMTransfer::Transfer(VMTransfer::Transfer(*member));
}

}  // namespace game
