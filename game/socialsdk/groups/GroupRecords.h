// What the store keeps of groups: clans, teams, chat groups and the world channel.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "game/rules/ChatConst.h"

namespace game {

// The first member, groupID, identifies the record, and lookups build a LocalGroup from it alone.
// Keep it first.
struct LocalGroup {
  std::string groupID, groupName;
  std::string notification;  // its notice
  std::string introduction, faceURL, ownerUserID;
  // Recount sets memberCount to the number of stored member rows after others come or go.
  uint32_t createTime = 0, memberCount = 0;
  std::string ex;
  int status = 0;
  std::string creatorUserID;
  GroupType groupType = GroupType::Group;
  // All three must stay int, since SocialGroup::OnSwitch writes them through one kind of member
  // pointer.
  int muteSwitch = 0, inviteSwitch = 0, recommendSwitch = 0;
  int needVerification = 0;  // 2: anybody may join
  std::string lang;
  int pveLimit = 0, serverID = 0;
  std::string extInfo;
  int64_t joinTime = 0;
  std::string verificationContent;
  int oldGroupID = 0;
  // A new member has to be added to this list too. Verification_Content is the outside name of
  // verificationContent, so the two must not be confused when either is renamed.
  FIELDS(groupID, groupName, notification, introduction, faceURL, ownerUserID, createTime, memberCount, ex,
         status, creatorUserID, groupType, muteSwitch, inviteSwitch, recommendSwitch, needVerification, lang,
         pveLimit, serverID, extInfo, joinTime, Named("Verification_Content", verificationContent),
         oldGroupID)

  bool operator==(const LocalGroup&) const = default;
};

struct LocalGroupMember {
  // The first two fields, groupID and userID, form the key: one user has one row in each group,
  // and lookups fill just these.
  static constexpr size_t kKeyFields = 2;
  std::string groupID, userID;
  // Taken from the first role in the server's message, or 0 if it has none. It is compared with
  // LocalGroupRole::roleId to find the role.
  int roleLevel = 0;  // a GroupRoleType
  int joinTime = 0, joinSource = 0;
  std::string inviterUserID, operatorUserID, ex;
  FIELDS(groupID, userID, roleLevel, joinTime, joinSource, inviterUserID, operatorUserID, ex)

  std::string Id() const { return groupID + "_" + userID; }
  bool operator==(const LocalGroupMember&) const = default;
};

struct LocalGroupRole {
  // A roleId is unique only within its group, so both fields make up the key.
  static constexpr size_t kKeyFields = 2;
  std::string groupID;
  int roleId = 0;
  std::string roleName;
  uint32_t rolePower = 0;  // a bit for each RolePowerType
  int notEditable = 0;
  FIELDS(groupID, roleId, roleName, rolePower, notEditable)

  std::string Id() const { return groupID + "_" + std::to_string(roleId); }
  bool operator==(const LocalGroupRole&) const = default;
};

// Somebody asks to join.
struct LocalGroupRequest {
  // One application per user and group: a later one, or its answer, replaces the earlier record.
  static constexpr size_t kKeyFields = 2;
  std::string groupID, userID;
  std::string creatorUserID, groupName, notification, introduction, groupFaceURL;
  int createTime = 0, status = 0;
  GroupType groupType = GroupType::Group;
  std::string ownerUserID;
  int memberCount = 0;
  int handleResult = 0;  // 0 waits, 1 accepted, -1 refused
  std::string reqMsg, handledMsg;
  // The applications are sorted by this, the smallest first.
  int reqTime = 0;
  std::string handleUserID;
  int handledTime = 0;
  std::string ex;  // the applicant's
  int joinSource = 0;
  std::string inviterUserID;
  FIELDS(groupID, userID, creatorUserID, groupName, notification, introduction, groupFaceURL, createTime,
         status, groupType, ownerUserID, memberCount, handleResult, reqMsg, handledMsg, reqTime, handleUserID,
         handledTime, ex, joinSource, inviterUserID)

  std::string Id() const { return groupID + "_" + userID; }
  bool operator==(const LocalGroupRequest&) const = default;
};

// To a group that the player manages.
struct LocalAdminGroupRequest : LocalGroupRequest {
  // Takes over the base's fields and adds none. Being a type of its own, it is queried and stored
  // under its own name.
  FIELDS_OF(LocalGroupRequest)
};

// These two are never stored.
struct LocalGroupInvite {
  // groupID is what matters for removal: forgetting an invite ignores who sent it, although Id()
  // includes the inviter.
  std::string groupID, groupName, groupFaceURL;
  GroupType groupType = GroupType::Group;
  std::string inviterUserID;
  FIELDS(groupID, groupName, groupFaceURL, groupType, inviterUserID)

  std::string Id() const { return groupID + "_" + inviterUserID; }
};

struct LocalGroupFull {
  // The group and its roles are cached together, so a member's roleLevel can be resolved without
  // the store.
  LocalGroup localGroup;
  std::vector<LocalGroupRole> groupRoleList;
};

}  // namespace game
