// What a role may do, and what roles and permissions are called. A permission is the number of a bit.
#pragma once
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

struct GroupRoleUtil {
  static bool QueryPermission(const LocalGroupRole& role, int permission) {
    return ClanManager::HasPower(role.rolePower, permission);
  }
  // Only in that record: SocialGroup::UpdateGroupRole sends it.
  static void ModifyPermission(LocalGroupRole& role, int permission, bool enable);
  static std::vector<int> GetEditablePermissions();

  // Its own name, else that of its id; the roles that a group has added have none by their id.
  static Phrase GetRoleName(const LocalGroupRole& role);
  static Phrase GetRoleName(const sdk::RoleInfo& role);
  static Phrase GetRoleName(int roleId);
  static Phrase GetPermName(int permission);
  static Phrase GetPermDescription(int permission);
};

}  // namespace game
