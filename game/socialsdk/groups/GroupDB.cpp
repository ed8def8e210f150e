/*
 * Reads and deletes the stored groups, members, roles and applications, remembers what the server
 * told of other groups, and turns server messages into local records. Stored data goes through
 * Db(), while the pending invites and the two lookup caches live in one GroupCaches object
 * obtained from Run. The conversions feed both sides: notification handlers store their results,
 * and SaveGroupInfoCache puts them in memory. The role of a user in a cached group can be found
 * only after both the group and the member have been saved to the caches.
 */
#include "game/socialsdk/groups/GroupDB.h"

#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/store/DB.h"

namespace game {
namespace {

struct GroupCaches {
  std::vector<LocalGroupInvite> groupInvites;
  std::map<std::string, LocalGroupFull> groupCacheDict;
  std::map<std::string, LocalGroupMember> memberCacheDict;
};

DB& Db() { return SocialSdk::Db(); }

// A query not yet run, so that listing, counting and deleting the members share one condition.
DbQuery<LocalGroupMember> MembersOf(const std::string& groupId) {
  return Db().Query<LocalGroupMember>().Where(&LocalGroupMember::groupID, groupId);
}

template <class T>
std::vector<LocalAdminGroupRequest> Applications(T LocalGroupRequest::*field, const T& value,
                                                 bool onlyUnhandled) {
  // Filters in memory after loading all applications. Erasing keeps the order, so the result is
  // still sorted by reqTime. With onlyUnhandled, an application whose handleResult is 1 is dropped
  // even if its field matches; without it, that one stays.
  std::vector<LocalAdminGroupRequest> all = GroupDB::GetAdminGroupApplication();
  std::erase_if(all, [&](const LocalGroupRequest& request) {
    return request.*field != value ||
           (onlyUnhandled && request.handleResult != Constant::UnhandledApplication);
  });
  return all;
}

template <class T>
std::optional<T> Find(const std::map<std::string, T>& cache, const std::string& key) {
  // Uses find and not operator[], which would add an empty entry for an unknown key. The caller
  // gets a copy, so changing it leaves the cache as it was.
  const auto found = cache.find(key);
  return found == cache.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

std::optional<LocalGroup> GroupDB::GetJoinedGroup(const std::string& groupId) {
  // The braces fill just the first member, groupID, which is the key; the rest keep their
  // defaults. The other lookups by a partly filled record rely on member order in the same way, so
  // moving the key fields in GroupRecords.h would break them.
  return Db().Get(LocalGroup{groupId});
}

std::optional<LocalGroup> GroupDB::GetJoinedGroupByType(GroupType type) {
  // The query names no order, so if several joined groups have this type, nothing here settles
  // which one is returned.
  return Db().Query<LocalGroup>().Where(&LocalGroup::groupType, type).First();
}

std::vector<LocalGroup> GroupDB::GetJoinedGroupListByType(GroupType type) {
  return Db().Query<LocalGroup>().Where(&LocalGroup::groupType, type).All();
}

std::vector<LocalGroup> GroupDB::GetJoinedGroupList() { return Db().Query<LocalGroup>().All(); }

std::vector<LocalGroupMember> GroupDB::GetGroupMemberListByGroupID(const std::string& groupId) {
  return MembersOf(groupId).All();
}

int GroupDB::GetGroupMemberCount(const std::string& groupId) { return MembersOf(groupId).Count(); }

std::optional<LocalGroupMember> GroupDB::GetGroupMemberInfo(const std::string& groupId,
                                                            const std::string& userId) {
  return Db().Get(LocalGroupMember{groupId, userId});
}

bool GroupDB::IsGroupMember(const std::string& groupId, const std::string& userId) {
  return GetGroupMemberInfo(groupId, userId).has_value();
}

void GroupDB::DeleteMember(const std::string& groupId, const std::string& userId) {
  // Removes the member's row but leaves memberCount of the group alone; SocialGroup::OnGone calls
  // Recount afterwards to bring it up to date.
  Db().DeleteItem(LocalGroupMember{groupId, userId});
}

void GroupDB::DeleteAllMembers(const std::string& groupId) { MembersOf(groupId).Delete(); }

std::optional<LocalGroupRole> GroupDB::GetGroupRole(const std::string& groupId, int roleId) {
  return Db().Get(LocalGroupRole{groupId, roleId});
}

std::vector<LocalGroupRole> GroupDB::GetGroupRoleList(const std::string& groupId) {
  return Db()
      .Query<LocalGroupRole>()
      .Where(&LocalGroupRole::groupID, groupId)
      .OrderBy(&LocalGroupRole::roleId)
      .All();
}

std::map<int, LocalGroupRole> GroupDB::GetGroupRoleDict(const std::string& groupId) {
  std::map<int, LocalGroupRole> roles;
  // Role ids are unique within one group, so no role overwrites another here. Across groups they
  // may repeat, which is why the map is made for a single group.
  for (const LocalGroupRole& role : GetGroupRoleList(groupId)) roles[role.roleId] = role;
  return roles;
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplication() {
  // The sort field is declared in the base record, so its type is given explicitly. Applications
  // relies on this order for its own result.
  return Db().Query<LocalAdminGroupRequest>().OrderBy<int>(&LocalGroupRequest::reqTime).All();
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplicationByGroupID(const std::string& groupId,
                                                                               bool onlyUnhandled) {
  return Applications(&LocalGroupRequest::groupID, groupId, onlyUnhandled);
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplicationByGroupType(GroupType type,
                                                                                 bool onlyUnhandled) {
  return Applications(&LocalGroupRequest::groupType, type, onlyUnhandled);
}

// --- In memory ---

std::vector<LocalGroupInvite>& GroupDB::GroupInvites() { return Run::Get<GroupCaches>().groupInvites; }

void GroupDB::ForgetInvites(const std::string& groupId) {
  // Drops the invites to the group whoever sent them, and does nothing if there are none.
  std::erase_if(GroupInvites(), [&](const LocalGroupInvite& invite) { return invite.groupID == groupId; });
}

const LocalGroupFull& GroupDB::SaveGroupInfoCache(const sdk::GroupInfo& info) {
  // Replaces the group and its role list together, so roles missing from the new message don't
  // linger. The returned reference points into the map: it survives the saving of other groups,
  // shows the new data if this group is saved again, and ends with ClearCaches.
  return Run::Get<GroupCaches>().groupCacheDict[info.groupid()] = {
             GroupConvert::ServerDataToLocal(info),
             GroupConvert::ServerDataToLocal(info.groupid(), info.grouprole())};
}

void GroupDB::SaveGroupMemberInfoCache(const LocalGroupMember& member) {
  // The key must be built by Id(), as LoadGroupMemberInfoCache does, or the member won't be found
  // again.
  Run::Get<GroupCaches>().memberCacheDict[member.Id()] = member;
}

std::optional<LocalGroupFull> GroupDB::LoadGroupInfoCache(const std::string& groupId) {
  return Find(Run::Get<GroupCaches>().groupCacheDict, groupId);
}

std::optional<LocalGroupMember> GroupDB::LoadGroupMemberInfoCache(const std::string& groupId,
                                                                  const std::string& userId) {
  return Find(Run::Get<GroupCaches>().memberCacheDict, LocalGroupMember{groupId, userId}.Id());
}

std::optional<LocalGroupRole> GroupDB::GetGroupRole(const std::string& groupId, const std::string& userId) {
  // Works from the caches alone and never asks the store, unlike the overload that takes a role
  // id. The member's roleLevel is matched with roleId in the group's list: a member with roleLevel
  // 3 gets the role whose roleId is 3. The result is empty if the group, the member or such a role
  // is absent.
  const auto group = LoadGroupInfoCache(groupId);
  const auto member = LoadGroupMemberInfoCache(groupId, userId);
  if (!group || !member) return {};
  const auto role = std::ranges::find(group->groupRoleList, member->roleLevel, &LocalGroupRole::roleId);
  return role == group->groupRoleList.end() ? std::nullopt : std::optional(*role);
}

// Empties the invites as well as both maps, so references to their elements must not be kept
// across this call.
void GroupDB::ClearCaches() { Run::Get<GroupCaches>() = {}; }

// --- Conversions ---

LocalGroup GroupConvert::ServerDataToLocal(const sdk::GroupInfo& info) {
  return Transfer::Adapt<LocalGroup>(info);
}

LocalGroupRole GroupConvert::ServerDataToLocal(const std::string& groupId, const sdk::RoleInfo& info) {
  // Filled by position, so it depends on the member order of LocalGroupRole; notEditable isn't
  // given and stays 0.
  return {groupId, info.roleid(), info.rolename(), static_cast<uint32_t>(info.basepower())};
}

std::vector<LocalGroupRole> GroupConvert::ServerDataToLocal(const std::string& groupId,
                                                            const sdk::GroupRole& roles) {
  std::vector<LocalGroupRole> all;
  // The group id is handed to each role from outside, since it is half of the role's key.
  for (const sdk::RoleInfo& role : roles.roleinfo()) all.push_back(ServerDataToLocal(groupId, role));
  return all;
}

LocalGroupMember GroupConvert::ServerDataToLocal(const sdk::GroupMemberFullInfo& info) {
  auto member = Transfer::Adapt<LocalGroupMember>(info);
  // The user id and the role sit in nested messages, so they are copied by hand. The first listed
  // role counts: role ids 3 and 1 give roleLevel 3, and an empty list gives 0 without touching
  // element 0.
  member.userID = info.userinfo().userid();
  member.roleLevel = info.roleinfos().empty() ? 0 : info.roleinfos(0).roleid();
  return member;
}

LocalAdminGroupRequest GroupConvert::ServerDataToLocal(const sdk::GroupRequest& request) {
  auto application = Transfer::Adapt<LocalAdminGroupRequest>(request);
  // Three messages fill the one record. The fields set by hand come last, so that no Adapt call
  // can overwrite them.
  Transfer::Adapt(request.groupinfo(), application);
  Transfer::Adapt(request.userinfo(), application);
  application.reqTime = static_cast<int>(request.reqtime());
  application.groupFaceURL = request.groupinfo().faceurl();
  return application;
}

LocalGroupInvite GroupConvert::ServerDataToLocal(const sdk::BeInvitedToGroupTips& tips) {
  auto invite = Transfer::Adapt<LocalGroupInvite>(tips.group());
  invite.inviterUserID = tips.fromuser().userid();
  return invite;
}

sdk::GroupInfo GroupConvert::LocalToServerData(const LocalGroup& group) {
  return Transfer::Adapt<sdk::GroupInfo>(group);
}

}  // namespace game
