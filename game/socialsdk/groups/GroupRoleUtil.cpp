/*
 * Answers what a role may do and which texts the client shows for roles and permissions. Each role
 * keeps its permissions as bits of one number, rolePower, and the texts come from the localization
 * table by key.
 */
#include "game/socialsdk/groups/GroupRoleUtil.h"

namespace game {
namespace {

Phrase Localized(std::string_view key) { return SocialSdk::Get().localization->Get(key); }

}  // namespace

void GroupRoleUtil::ModifyPermission(LocalGroupRole& role, int permission, bool enable) {
  // Permission 3 gives the bit 8, so a rolePower of 5 becomes 13 when enabled. The mask keeps the
  // shift below 32, beyond which it would be undefined.
  const uint32_t bit = 1u << (permission & 31);
  role.rolePower = enable ? role.rolePower | bit : role.rolePower & ~bit;
}

std::vector<int> GroupRoleUtil::GetEditablePermissions() {
  using enum GroupRolePerm;
  return {int(GroupApplication), int(GroupKick), int(GroupMemberRoleModify), int(GroupInfoModify)};
}

Phrase GroupRoleUtil::GetRoleName(const LocalGroupRole& role) {
  return role.roleName.empty() ? GetRoleName(role.roleId) : Phrase(role.roleName);
}

Phrase GroupRoleUtil::GetRoleName(const sdk::RoleInfo& role) {
  return GetRoleName(LocalGroupRole{.roleId = role.roleid(), .roleName = role.rolename()});
}

// An id that is none of the three built-in ones gives an empty phrase.
Phrase GroupRoleUtil::GetRoleName(int roleId) {
  if (roleId == GroupRoleType::GroupOwner) return Localized("group_owner");
  if (roleId == GroupRoleType::GroupManager) return Localized("group_manager");
  if (roleId == GroupRoleType::GroupMember) return Localized("group_member");
  return {};
}

Phrase GroupRoleUtil::GetPermName(int permission) {
  return Localized(fmt::format("guild_permission_name_{}", permission));
}

Phrase GroupRoleUtil::GetPermDescription(int permission) {
  return Localized(fmt::format("guild_permission_desc_{}", permission));
}

}  // namespace game
