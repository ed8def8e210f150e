// The single changes that the server tells about groups.
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {
namespace {

template <class Tips>
LocalGroupRole StoreRole(const std::string& detail) {
  // Tips may be any message with groupid() and roleinfo(). The role is stored before it is
  // returned, so the event raised with it finds the store already up to date.
  const auto tips = WSUtils::Read<Tips>(detail);
  const LocalGroupRole role = GroupConvert::ServerDataToLocal(tips.groupid(), tips.roleinfo());
  SocialSdk::Db().InsertOrReplace(role);
  return role;
}

}  // namespace

SocialGroup::Listener::Listener() {
  // The player may have come without an answer to it.
  onJoinedGroupAdded.Add([](const LocalGroup& joined) { GroupDB::ForgetInvites(joined.groupID); });
  // The single events also feed a combined one, so a screen that merely needs to refresh can
  // follow onJoinedGroupsChange. The functions keep a pointer to this listener, so it must stay at
  // its address for as long as they may be called.
  for (auto* change : {&onJoinedGroupAdded, &onJoinedGroupDeleted})
    change->Add([this](const LocalGroup& group) { onJoinedGroupsChange.Raise(group); });
  // The same for members: an addition, a removal or a change also raises onMembersChange with the
  // same record.
  for (auto* change : {&onGroupMemberAdded, &onGroupMemberDeleted, &onGroupMemberChanged})
    change->Add([this](const LocalGroupMember& member) { onMembersChange.Raise(member); });
}

// Picks the handler by the type of the notification, since the detail is an encoded message whose
// type depends on it. Types not listed here are ignored without an error.
void SocialGroup::OnNotification(const sdk::TipsComm& tips) {
  const std::string& detail = tips.detail();
  const auto hand = [&](auto function) { WSUtils::Hand(detail, *this, function); };
  switch (tips.tipstype()) {
    case sdk::GroupCreatedNotification:
      return hand(&SocialGroup::OnCreated);
    case sdk::GroupInfoSetNotification:
      return hand(&SocialGroup::OnInfoSet);
    case sdk::JoinGroupApplicationNotification:
      return hand(&SocialGroup::OnApplication);
    case sdk::GroupApplicationAcceptedNotification:
    // Both answers share one handler, which tells them apart by the handleResult in the message
    // and not by the notification type.
    case sdk::GroupApplicationRejectedNotification:
      return hand(&SocialGroup::OnApplicationHandled);
    case sdk::GroupOwnerTransferredNotification:
      return hand(&SocialGroup::OnOwnerTransferred);
    case sdk::MemberQuitNotification: {
      const auto quit = WSUtils::Read<sdk::MemberQuitTips>(detail);
      // OnGone takes a list, so a single departure is passed as a list of one.
      return OnGone(quit.groupid(), {quit.userid()});
    }
    case sdk::MemberKickedNotification: {
      const auto kick = WSUtils::Read<sdk::MemberKickedTips>(detail);
      // Must be tested before OnGone. That one treats the player's own departure as leaving and
      // calls DeleteJoinedGroup, while a kick has to go through OnRemoved, as a dismissed group
      // does. If the player is among several kicked users, the others aren't handled one by one.
      if (std::ranges::any_of(kick.kickeduserlist(), SocialHelper::IsSelf)) return OnRemoved(kick.groupid());
      return OnGone(kick.groupid(), {kick.kickeduserlist().begin(), kick.kickeduserlist().end()});
    }
    case sdk::MemberInvitedNotification: {
      const auto added = WSUtils::Read<sdk::MemberAddedTips>(detail);
      return OnCome(added.groupid(), {added.inviteduserlist().begin(), added.inviteduserlist().end()});
    }
    case sdk::MemberEnterNotification: {
      const auto entry = WSUtils::Read<sdk::MemberEnterTips>(detail);
      return OnCome(entry.groupid(), {entry.entrantuser()});
    }
    case sdk::GroupDismissedNotification:
      return OnRemoved(WSUtils::Read<sdk::GroupDismissedTips>(detail).group().groupid());
    case sdk::GroupMemberInfoSetNotification:
    case sdk::GroupMemberSetToAdminNotification:
    case sdk::GroupMemberSetToOrdinaryUserNotification:
      // A change of details and a change of rank both bring the member's full new state, so one
      // update serves all three.
      return UpdateMember(WSUtils::Read<sdk::GroupMemberInfoSetTips>(detail).changeduser());
    case sdk::MemberBeInvitedToGroupNotification:
      return hand(&SocialGroup::OnInvited);
    case sdk::MemberBeInvitedToGroupResponseNotification:
      return hand(&SocialGroup::OnInviteAnswered);
    case sdk::MuteSwitchGroupNotification:
      // The three switches arrive in the same kind of message, which doesn't pass through to
      // OnSwitch which one it is; the member pointer says so.
      return OnSwitch(WSUtils::Read<sdk::GroupSwitchTips>(detail), &LocalGroup::muteSwitch);
    case sdk::InviteSwitchGroupNotification:
      return OnSwitch(WSUtils::Read<sdk::GroupSwitchTips>(detail), &LocalGroup::inviteSwitch);
    case sdk::RecommendSwitchGroupNotification:
      return OnSwitch(WSUtils::Read<sdk::GroupSwitchTips>(detail), &LocalGroup::recommendSwitch);
    case sdk::GroupRoleAddedNotification:
      return listener.onGroupRoleAdded.Raise(StoreRole<sdk::GroupRoleAddedTips>(detail));
    case sdk::GroupRoleUpdateNotification:
      return listener.onGroupRoleUpdate.Raise(StoreRole<sdk::GroupRoleUpdateTips>(detail));
  }
}

void SocialGroup::OnCreated(const sdk::GroupCreatedTips& tips) {
  const LocalGroup group = GroupConvert::ServerDataToLocal(tips.group());
  // The group, its roles and its members are dealt with before the event, so that a handler which
  // looks the new group up finds its row. The event also drops any invite to this group, through
  // the function added in the Listener constructor.
  SocialSdk::Db().InsertOrReplace(group);
  StoreRoles(tips.group());
  SyncMembers(group.groupID, tips.memberlist());
  listener.onJoinedGroupAdded.Raise(group);
}

void SocialGroup::OnInfoSet(const sdk::GroupInfoSetTips& tips) {
  const LocalGroup group = GroupConvert::ServerDataToLocal(tips.group());
  // Puts a record built from the message alone in place of the stored one, unlike OnSwitch, which
  // reads the stored group and changes one field.
  SocialSdk::Db().InsertOrReplace(group);
  listener.onGroupInfoChanged.Raise(group);
}

void SocialGroup::OnApplication(const sdk::JoinGroupApplicationTips& tips) {
  const LocalAdminGroupRequest request = GroupConvert::ServerDataToLocal(tips.grouprequest());
  // The player's own application is no work for them as a manager, so it is left before anything
  // is stored or raised.
  if (SocialHelper::IsSelf(request.userID)) return;
  SocialSdk::Db().InsertOrReplace(request);
  // The applicant's details go to UsersMgr before the event, so that handlers can look up the name
  // of somebody not met before. The guild check comes last, when the application is already
  // stored.
  SocialSdk::UsersMgr().UpdateUserInfo(tips.grouprequest());
  listener.onGroupApplicationAdded.Raise(request);
  CheckRedGuildApplication();
}

void SocialGroup::OnApplicationHandled(const sdk::GroupApplicationRespTips& tips) {
  const LocalAdminGroupRequest request = GroupConvert::ServerDataToLocal(tips.grouprequest());
  // The group id and user id are the key, so the answered application takes the place of the
  // waiting one. A handleResult that is neither accepted nor rejected, such as 0, is announced as
  // a new application. The guild check follows in all three cases.
  SocialSdk::Db().InsertOrReplace(request);
  if (request.handleResult == Constant::AcceptApplication)
    listener.onGroupApplicationAccepted.Raise(request);
  else if (request.handleResult == Constant::RejectApplication)
    listener.onGroupApplicationRejected.Raise(request);
  else
    listener.onGroupApplicationAdded.Raise(request);
  CheckRedGuildApplication();
}

void SocialGroup::OnOwnerTransferred(const sdk::GroupOwnerTransferredTips& tips) {
  const LocalGroupMember former = GroupConvert::ServerDataToLocal(tips.opuser()),
                         owner = GroupConvert::ServerDataToLocal(tips.newgroupowner());
  LocalGroup group = GroupDB::GetJoinedGroup(tips.groupid()).value_or(LocalGroup{tips.groupid()});
  // Two kinds of rows change: ownerUserID in the group, and the former and new owners with the
  // roles from the message. All of them are written before the first event, so handlers don't see
  // one half of the transfer.
  group.ownerUserID = owner.userID;
  SocialSdk::Db().UpdateItem(group);
  SocialSdk::Db().InsertOrReplaceAll<LocalGroupMember>({former, owner});
  // A new owner has applications to manage that the player may not have received before, so the
  // list is asked for. The answer comes later, and the events below don't wait for it.
  if (SocialHelper::IsSelf(owner.userID)) SyncGroupAdminApplicationList();
  listener.onGroupInfoChanged.Raise(group);
  listener.onGroupMemberChanged.Raise(former);
  listener.onGroupMemberChanged.Raise(owner);
}

void SocialGroup::OnInvited(const sdk::BeInvitedToGroupTips& tips) {
  const LocalGroupInvite invite = GroupConvert::ServerDataToLocal(tips);
  // Forgetting before adding keeps at most one invite per group and puts it at the end. With
  // invites to A and B waiting, another one to A leaves B, A, and PopGroupInvites then returns A.
  // A different inviter replaces the earlier one too.
  GroupDB::ForgetInvites(invite.groupID);  // the server repeats them after each connection
  GroupDB::GroupInvites().push_back(invite);
  listener.onGroupBeInvited.Raise(invite);
}

void SocialGroup::OnInviteAnswered(const sdk::MemberBeInvitedToGroupTips& tips) {
  // Stores nothing and only tells the listeners which user answered for which group. Other results
  // raise no event.
  if (tips.handleresult() == Constant::AcceptApplication)
    listener.onGroupInviteAccepted.Raise(tips.groupid(), tips.inviteuser().userid());
  if (tips.handleresult() == Constant::RejectApplication)
    listener.onGroupInviteRejected.Raise(tips.groupid(), tips.inviteuser().userid());
}

void SocialGroup::OnSwitch(const sdk::GroupSwitchTips& tips, int LocalGroup::*which) {
  std::optional<LocalGroup> group = GroupDB::GetJoinedGroup(tips.groupid());
  // A group that isn't stored has no row to change, so the notice is dropped without an event.
  if (!group) return;
  *group.*which = tips.switch_();
  SocialSdk::Db().UpdateItem(*group);
  // The special event comes first, then the general one, both after the row is written, so
  // listeners of either see the new value.
  listener.onGroupSwitchChanged.Raise(*group);
  listener.onGroupInfoChanged.Raise(*group);
}

void SocialGroup::OnCome(const std::string& groupId, const std::vector<sdk::GroupMemberFullInfo>& members) {
  // If the player is among those who came, the group is new here and the notice can't describe it
  // fully. The joined groups and the first page of members are requested instead, and the code
  // below is skipped for the whole notice.
  if (std::ranges::any_of(members,
                          [](const auto& one) { return SocialHelper::IsSelf(one.userinfo().userid()); })) {
    SyncGroupJoinedList();
    return SyncGroupMemberPageListByGroupID(groupId, 1, SocialSdk::Get().getGroupReqPerPageCountLimit());
  }
  // User details are updated before the members are added, so that whoever hears of a new member
  // can already find the name.
  SocialSdk::UsersMgr().UpdateUserInfos(members);
  for (const sdk::GroupMemberFullInfo& member : members) AddMemberImmediately(member);
  Recount(groupId);
}

void SocialGroup::OnGone(const std::string& groupId, const UserIds& userIds) {
  if (std::ranges::any_of(userIds, SocialHelper::IsSelf)) return DeleteJoinedGroup(groupId);
  for (const std::string& userId : userIds) {
    GroupDB::DeleteMember(groupId, userId);
    // The record in the event holds just the two ids; its role and other fields are defaults,
    // since the row is already gone.
    listener.onGroupMemberDeleted.Raise({groupId, userId});
  }
  // Once after the loop, so several departures cause at most one change of the group.
  Recount(groupId);
}

void SocialGroup::Recount(const std::string& groupId) {
  std::optional<LocalGroup> group = GroupDB::GetJoinedGroup(groupId);
  const auto count = static_cast<uint32_t>(GroupDB::GetGroupMemberCount(groupId));
  // The exchange writes the new count into the record and returns the old one for the comparison.
  // With 5 recorded and 6 rows, it returns 5, which differs from 6, so the group is saved with 6
  // and announced. With equal numbers, or no stored group, nothing is written or raised.
  if (!group || std::exchange(group->memberCount, count) == count) return;
  SocialSdk::Db().UpdateItem(*group);
  listener.onGroupInfoChanged.Raise(*group);
}

}  // namespace game
