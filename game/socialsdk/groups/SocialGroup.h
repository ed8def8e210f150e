// All that the player does with clans, teams and chat groups. It keeps GroupDB in step with the server, which
// checks every right. Reached as SocialController::Instance().group.
//
// What comes of an operation is told by the listener; a refusal only by the dispatcher's onReceiveMsg.
#pragma once
#include <optional>

#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace google::protobuf {
class Message;
}

namespace game {

class SocialGroup {
 public:
  struct Listener {
    Listener();

    // The player has joined or left a group: one of the next two signals says which. Likewise for all that
    // happens to members.
    Signal<const LocalGroup&> onJoinedGroupsChange;
    Signal<const LocalGroupMember&> onMembersChange;
    // Of a group that wasn't stored, only the id is known.
    Signal<const LocalGroup&> onJoinedGroupAdded, onJoinedGroupDeleted, onGroupInfoChanged,
        onGroupSwitchChanged;
    // Somebody else has removed the player from the group, or ended it. onJoinedGroupDeleted comes before.
    Signal<const LocalGroup&> onRemovedFromGroup;
    Signal<const std::string& /*groupId*/> onGroupAllMemberList;
    Signal<const LocalGroupMember&> onGroupMemberAdded, onGroupMemberDeleted, onGroupMemberChanged;
    Signal<const LocalGroupRequest&> onGroupApplicationAdded, onGroupApplicationDeleted;
    Signal<const LocalAdminGroupRequest&> onGroupApplicationAccepted, onGroupApplicationRejected;
    Signal<const LocalGroupInvite&> onGroupBeInvited;
    Signal<const std::string& /*groupId*/, const std::string& /*userId*/> onGroupInviteAccepted,
        onGroupInviteRejected;
    Signal<const LocalGroupRole&> onGroupRoleAdded, onGroupRoleUpdate;
    // Nothing when there is no such group.
    Signal<const std::optional<LocalGroupFull>&, const std::vector<LocalGroupMember>&> onGroupInfoReq;
    Signal<GroupType, const std::vector<LocalGroup>&> onGroupSearchResp;
    Signal<const std::vector<LocalGroup>&> onGroupTeamRecommendResp, onGroupClanRecommendResp;
  };
  Listener listener;

  // What every request claims, whatever its group is: the server goes by the id.
  static constexpr GroupType kCurGroupType = GroupType::Clan;
  // As it was stored when the connection began.
  std::optional<LocalGroup> clanGroupData;

  using UserIds = std::vector<std::string>;
  // Gets the request in place of the server.
  using SendHook = std::function<void(const google::protobuf::Message&)>;

  void CreateGroup(const sdk::GroupInfo& info, const UserIds& members = {}, const SendHook& hook = {});
  void JoinGroup(const std::string& groupId, const std::string& text, const SendHook& hook = {});
  void QuitGroup(const std::string& groupId, const SendHook& hook = {});
  void TransferGroup(const std::string& groupId, const std::string& newOwnerId);
  void KickGroupUser(const std::string& groupId, const UserIds& userIds, const SendHook& hook = {});
  void AddUserToGroup(const std::string& groupId, const UserIds& userIds);

  void AcceptGroupApplication(const std::string& groupId, const std::string& userId,
                              const SendHook& hook = {});
  void RefuseGroupApplication(const std::string& groupId, const std::string& userId,
                              const SendHook& hook = {});
  void ProcessGroupApplication(const std::string& groupId, const std::string& userId, int result,
                               const SendHook& hook = {});

  void InviteUserToGroup(const std::string& groupId, const UserIds& userIds);
  void AcceptGroupInvite(const std::string& groupId, const std::string& inviterId);
  void RefuseGroupInvite(const std::string& groupId, const std::string& inviterId);
  void ProcessGroupInvite(const std::string& groupId, const std::string& inviterId, int result);
  // The newest that nobody has taken yet.
  std::optional<LocalGroupInvite> PopGroupInvites();

  // The route is "group.mute.switch", "group.invite.switch" or "group.recommend.switch".
  void GroupSwitch(const std::string& groupId, int value, std::string_view route);
  void SetGroupInfo(const sdk::GroupInfoForSet& info);
  void SetGroupInfo(const LocalGroup& edited);
  void SetGroupMemberInfo(const std::string& groupId, const std::string& userId, int roleId);
  void AddGroupRole(const std::string& groupId, const std::string& roleName);
  void UpdateGroupRole(const LocalGroupRole& role);

  void SyncGroupAdminApplicationList();
  void SyncGroupJoinedList();
  // The pages after it follow by themselves.
  void SyncGroupMemberPageListByGroupID(const std::string& groupId, int page, int limit);
  void GetTeamRecommend() { GetGroupRecommend("group.recommend.bt"); }
  void GetClanRecommend() { GetGroupRecommend("group.recommend.clan"); }
  void GetGroupRecommend(std::string_view route);
  void SearchGroup(const std::string& keyword, GroupType type);
  void GetGroupInfo(const std::string& groupId);

  // --- What the server tells: GroupSync.cpp ---
  void DoHandlePushMessage(const sdk::GeneralMsgData& push);
  // All that the player has of that type; with GroupType::Group, of any.
  void OnSyncGroupList(const Repeated<sdk::GroupInfo>& groups, GroupType type);
  void AddMemberImmediately(const sdk::GroupMemberFullInfo& info);
  void CheckRedGuildApplication();

 private:
  void OnTopicSync(const sdk::SyncGroupResp& sync);
  void OnMemberPage(const sdk::MemberListByPageResp& page);
  void OnGroupInfo(const sdk::GetGroupsInfoResp& reply);
  void ReplaceApplications(const Repeated<sdk::GroupRequest>& requests);
  void StoreRoles(const sdk::GroupInfo& group);
  void SyncMembers(const std::string& groupId, const Repeated<sdk::GroupMemberFullInfo>& list);
  void MergeMembers(const std::string& groupId, const Repeated<sdk::GroupMemberFullInfo>& list,
                    std::set<std::string>& seen);
  void KeepMembers(const std::string& groupId, const std::set<std::string>& userIds);
  void UpdateMember(const sdk::GroupMemberFullInfo& info);
  void DeleteJoinedGroup(const std::string& groupId);
  void OnRemoved(const std::string& groupId);

  // GroupNotifications.cpp
  void OnNotification(const sdk::TipsComm& tips);
  void OnCreated(const sdk::GroupCreatedTips& tips);
  void OnInfoSet(const sdk::GroupInfoSetTips& tips);
  void OnApplication(const sdk::JoinGroupApplicationTips& tips);
  void OnApplicationHandled(const sdk::GroupApplicationRespTips& tips);
  void OnOwnerTransferred(const sdk::GroupOwnerTransferredTips& tips);
  void OnInvited(const sdk::BeInvitedToGroupTips& tips);
  void OnInviteAnswered(const sdk::MemberBeInvitedToGroupTips& tips);
  void OnSwitch(const sdk::GroupSwitchTips& tips, int LocalGroup::*which);
  void OnCome(const std::string& groupId, const std::vector<sdk::GroupMemberFullInfo>& members);
  void OnGone(const std::string& groupId, const UserIds& userIds);
  void Recount(const std::string& groupId);

  std::map<std::string, std::set<std::string>> onPagesSoFar_;  // by group
};

}  // namespace game
