// The player's stored groups with their members, roles and applications; and, in memory, what the server has
// told of other groups.
#pragma once
#include <optional>

#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

// Static access to two separate places: the store, and caches in memory. A group saved by
// SaveGroupInfoCache isn't thereby joined or stored, and GetJoinedGroup won't find it;
// LoadGroupInfoCache, in turn, doesn't look in the store.
struct GroupDB {
  static std::optional<LocalGroup> GetJoinedGroup(const std::string& groupId);
  static std::optional<LocalGroup> GetJoinedGroupByType(GroupType type);
  static std::vector<LocalGroup> GetJoinedGroupListByType(GroupType type);
  static std::vector<LocalGroup> GetJoinedGroupList();

  static std::vector<LocalGroupMember> GetGroupMemberListByGroupID(const std::string& groupId);
  static int GetGroupMemberCount(const std::string& groupId);
  static std::optional<LocalGroupMember> GetGroupMemberInfo(const std::string& groupId,
                                                            const std::string& userId);
  // True when the store has a row for this pair, so it knows no more than the member lists
  // received so far.
  static bool IsGroupMember(const std::string& groupId, const std::string& userId);
  static void DeleteMember(const std::string& groupId, const std::string& userId);
  // Deletes the member rows and leaves the group's own row in place.
  static void DeleteAllMembers(const std::string& groupId);

  // Asks the store by role id. The overload with two strings takes a user id and searches the
  // caches, so the type of the second argument decides where the answer comes from.
  static std::optional<LocalGroupRole> GetGroupRole(const std::string& groupId, int roleId);
  static std::vector<LocalGroupRole> GetGroupRoleList(const std::string& groupId);
  static std::map<int, LocalGroupRole> GetGroupRoleDict(const std::string& groupId);

  // The oldest first.
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplication();
  // With onlyUnhandled set, the accepted and refused applications are left out; otherwise they are
  // included. The order by request time is kept.
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupID(const std::string& groupId,
                                                                               bool onlyUnhandled);
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupType(GroupType type,
                                                                                 bool onlyUnhandled);

  // --- In memory, until another user signs in ---
  static std::vector<LocalGroupInvite>& GroupInvites();  // that wait for an answer, the newest last
  static void ForgetInvites(const std::string& groupId);
  // Returns a reference to the cached entry; copy it if it has to outlive ClearCaches.
  static const LocalGroupFull& SaveGroupInfoCache(const sdk::GroupInfo& info);
  static void SaveGroupMemberInfoCache(const LocalGroupMember& member);
  static std::optional<LocalGroupFull> LoadGroupInfoCache(const std::string& groupId);
  static std::optional<LocalGroupMember> LoadGroupMemberInfoCache(const std::string& groupId,
                                                                  const std::string& userId);
  // Needs SaveGroupInfoCache and SaveGroupMemberInfoCache to have been called for this group and
  // user; otherwise it is empty.
  static std::optional<LocalGroupRole> GetGroupRole(const std::string& groupId, const std::string& userId);
  static void ClearCaches();
};

// Overloads share one name, so the message type picks the conversion and the list template below
// can serve any message that has a one-argument overload.
struct GroupConvert {
  static LocalGroup ServerDataToLocal(const sdk::GroupInfo& info);
  static LocalGroupRole ServerDataToLocal(const std::string& groupId, const sdk::RoleInfo& info);
  static std::vector<LocalGroupRole> ServerDataToLocal(const std::string& groupId,
                                                       const sdk::GroupRole& roles);
  static LocalGroupMember ServerDataToLocal(const sdk::GroupMemberFullInfo& info);
  static LocalAdminGroupRequest ServerDataToLocal(const sdk::GroupRequest& request);
  static LocalGroupInvite ServerDataToLocal(const sdk::BeInvitedToGroupTips& tips);
  static sdk::GroupInfo LocalToServerData(const LocalGroup& group);

  template <class Message>
  static auto ServerDataToLocal(const Repeated<Message>& list) {
    // The record type is whatever the matching overload returns. The call inside decltype is never
    // run, so list[0] does no harm with an empty list, which gives an empty vector.
    std::vector<decltype(ServerDataToLocal(list[0]))> records;
    for (const Message& message : list) records.push_back(ServerDataToLocal(message));
    return records;
  }
};

}  // namespace game
