/*
 * Builds the player's requests about groups and sends them to the server. New, AboutGroup and
 * Managing build on one another, adding the operation id, the group id and the acting player in
 * turn; each public method fills in the rest and passes the message with its route to Send. The
 * requests change no stored data: the effects come back later as notifications or answers, so a
 * caller must not expect the store to be up to date on return. PopGroupInvites is the exception,
 * since it sends nothing and takes from the invites in memory.
 */
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/SocialGroup.h"

namespace game {
namespace {

// With an id of its own and the group type, if it has a place for one.
template <class Request>
Request New() {
  Request request;
  request.set_operationid(SocialHelper::NewOperationId());
  // Decided while compiling: for a message type without a grouptype field the call is left out, so
  // the same template works for both kinds.
  if constexpr (requires { request.grouptype(); }) request.set_grouptype(int(SocialGroup::kCurGroupType));
  return request;
}

// For requests that name the group but not who acts. Use Managing where the message has an
// opuserid field to fill.
template <class Request>
Request AboutGroup(const std::string& groupId) {
  auto request = New<Request>();
  request.set_groupid(groupId);
  return request;
}

// A request about a group that also names the player as the one who acts.
template <class Request>
Request Managing(const std::string& groupId) {
  auto request = AboutGroup<Request>(groupId);
  request.set_opuserid(SocialHelper::UserId());
  return request;
}

// A given hook takes the place of sending: it receives the finished request, without the route,
// and nothing goes to WSUtils from here. An empty hook, the default, sends at once.
void Send(std::string_view route, const google::protobuf::Message& request,
          const SocialGroup::SendHook& hook = {}) {
  if (hook)
    hook(request);
  else
    WSUtils::SendEvent(route, request);
}

}  // namespace

void SocialGroup::CreateGroup(const sdk::GroupInfo& info, const UserIds& members, const SendHook& hook) {
  auto request = New<sdk::CreateGroupReq>();
  request.set_owneruserid(SocialHelper::UserId());
  *request.mutable_groupinfo() = info;
  // Each initial member is an entry with just the user id. The player is named separately as the
  // owner and isn't added to this list.
  for (const std::string& id : members) request.add_initmemberlist()->set_userid(id);
  Send("group.create", request, hook);
}

void SocialGroup::JoinGroup(const std::string& groupId, const std::string& text, const SendHook& hook) {
  auto request = AboutGroup<sdk::JoinGroupReq>(groupId);
  request.set_reqmessage(text);
  Send("group.join", request, hook);
}

void SocialGroup::QuitGroup(const std::string& groupId, const SendHook& hook) {
  Send("group.quit", AboutGroup<sdk::QuitGroupReq>(groupId), hook);
}

void SocialGroup::TransferGroup(const std::string& groupId, const std::string& newOwnerId) {
  auto request = AboutGroup<sdk::TransferGroupOwnerReq>(groupId);
  // Names both sides of the transfer, the player being the present owner. The stored group changes
  // in OnOwnerTransferred, when the server tells of it.
  request.set_oldowneruserid(SocialHelper::UserId());
  request.set_newowneruserid(newOwnerId);
  Send("group.transfer", request);
}

void SocialGroup::KickGroupUser(const std::string& groupId, const UserIds& userIds, const SendHook& hook) {
  auto request = Managing<sdk::KickGroupMemberReq>(groupId);
  // Adds all the ids to the repeated field at once. An empty list isn't stopped here; the request
  // then goes out with no ids.
  request.mutable_kickeduseridlist()->Add(userIds.begin(), userIds.end());
  Send("group.kick.user", request, hook);
}

void SocialGroup::AddUserToGroup(const std::string& groupId, const UserIds& userIds) {
  // Names the player as the one who acts, while InviteUserToGroup sends the same kind of list
  // without that.
  auto request = Managing<sdk::AddUserToGroupReq>(groupId);
  request.mutable_inviteduseridlist()->Add(userIds.begin(), userIds.end());
  Send("group.add.users", request);
}

void SocialGroup::AcceptGroupApplication(const std::string& groupId, const std::string& userId,
                                         const SendHook& hook) {
  ProcessGroupApplication(groupId, userId, Constant::AcceptApplication, hook);
}

void SocialGroup::RefuseGroupApplication(const std::string& groupId, const std::string& userId,
                                         const SendHook& hook) {
  ProcessGroupApplication(groupId, userId, Constant::RejectApplication, hook);
}

// Accepting and refusing differ only in the result, so both end here. The applicant goes into
// fromuserid and the player, through Managing, into opuserid; swapping them would answer for the
// wrong user.
void SocialGroup::ProcessGroupApplication(const std::string& groupId, const std::string& userId, int result,
                                          const SendHook& hook) {
  auto request = Managing<sdk::GroupApplicationResponseReq>(groupId);
  request.set_fromuserid(userId);
  request.set_handleresult(result);
  Send("group.application.response", request, hook);
}

void SocialGroup::InviteUserToGroup(const std::string& groupId, const UserIds& userIds) {
  auto request = AboutGroup<sdk::InviteUserToGroupReq>(groupId);
  request.mutable_inviteduseridlist()->Add(userIds.begin(), userIds.end());
  Send("group.invite.users", request);
}

void SocialGroup::AcceptGroupInvite(const std::string& groupId, const std::string& inviterId) {
  ProcessGroupInvite(groupId, inviterId, Constant::AcceptApplication);
}

void SocialGroup::RefuseGroupInvite(const std::string& groupId, const std::string& inviterId) {
  ProcessGroupInvite(groupId, inviterId, Constant::RejectApplication);
}

void SocialGroup::ProcessGroupInvite(const std::string& groupId, const std::string& inviterId, int result) {
  auto request = AboutGroup<sdk::ResponseBeInvitedToGroupReq>(groupId);
  // Here fromuser is the one who invited, not the player who answers. The waiting invite isn't
  // removed by this call; PopGroupInvites or ForgetInvites does that.
  request.set_fromuser(inviterId);
  request.set_handleresult(result);
  Send("group.invite.response", request);
}

std::optional<LocalGroupInvite> SocialGroup::PopGroupInvites() {
  std::vector<LocalGroupInvite>& invites = GroupDB::GroupInvites();
  // Needed before back() and pop_back(), which must not be called on an empty vector.
  if (invites.empty()) return {};
  // Moved out before the removal, which would destroy it. As OnInvited adds at the end, repeated
  // calls go from the newest to the oldest: B, A gives A, then B, then nothing.
  LocalGroupInvite newest = std::move(invites.back());
  invites.pop_back();
  return newest;
}

// The route says which switch is meant, as the message holds just the group and the value. The
// stored group follows when the notice reaches OnSwitch.
void SocialGroup::GroupSwitch(const std::string& groupId, int value, std::string_view route) {
  auto request = Managing<sdk::GroupSwitchReq>(groupId);
  request.set_switch_(value);
  Send(route, request);
}

void SocialGroup::SetGroupInfo(const sdk::GroupInfoForSet& info) {
  // The group id is part of info, so this starts from New and sets the acting player by hand.
  auto request = New<sdk::SetGroupInfoReq>();
  request.set_opuserid(SocialHelper::UserId());
  *request.mutable_groupinfoforset() = info;
  Send("group.set.info", request);
}

void SocialGroup::SetGroupInfo(const LocalGroup& edited) {
  // Takes over the fields listed here and the two below; edits to others, such as the owner or the
  // switches, aren't sent.
  sdk::GroupInfoForSet info({.groupid = edited.groupID,
                             .groupname = edited.groupName,
                             .notification = edited.notification,
                             .introduction = edited.introduction,
                             .faceurl = edited.faceURL,
                             .lang = edited.lang});
  // These two are wrapped in messages of their own, which lets a 0 be told from a value not given.
  // Both are set even when 0, so edited must hold the current values and not mere defaults.
  info.mutable_needverification()->set_value(edited.needVerification);
  info.mutable_pvelimit()->set_value(edited.pveLimit);
  SetGroupInfo(info);
}

void SocialGroup::SetGroupMemberInfo(const std::string& groupId, const std::string& userId, int roleId) {
  auto request = Managing<sdk::SetGroupMemberInfoReq>(groupId);
  request.set_userid(userId);
  // Also wrapped, so a roleId of 0 still goes out as a value that was set.
  request.mutable_rolelevel()->set_value(roleId);
  Send("group.member.info.set", request);
}

void SocialGroup::AddGroupRole(const std::string& groupId, const std::string& roleName) {
  // Takes no role id, as the new role arrives with its id in the notice that StoreRole handles.
  auto request = AboutGroup<sdk::GroupRoleAddReq>(groupId);
  request.set_rolename(roleName);
  Send("group.role.add", request);
}

void SocialGroup::UpdateGroupRole(const LocalGroupRole& role) {
  auto request = AboutGroup<sdk::GroupRoleUpdateReq>(role.groupID);
  // Sends the id, the name and the powers together, so role must be complete even if one of them
  // changed; notEditable stays behind.
  request.mutable_roleinfo()->set_roleid(role.roleId);
  request.mutable_roleinfo()->set_rolename(role.roleName);
  request.mutable_roleinfo()->set_basepower(role.rolePower);
  Send("group.role.update", request);
}

void SocialGroup::SyncGroupAdminApplicationList() {
  auto request = New<sdk::GetGroupApplicationListReq>();
  // The player is the one whose applications are asked for. OnOwnerTransferred calls this when the
  // player becomes an owner.
  request.set_fromuserid(SocialHelper::UserId());
  Send("group.application.list", request);
}

void SocialGroup::SyncGroupJoinedList() {
  auto request = New<sdk::GetJoinedGroupListReq>();
  // The player is both the one who asks and the one whose groups are listed, so both fields get
  // the same id.
  request.set_opuserid(SocialHelper::UserId());
  request.set_fromuserid(SocialHelper::UserId());
  request.set_serverid(SocialSdk::Get().getAppIdFunc());
  Send("group.joined.list", request);
}

// Asks for a single page of at most limit members; OnCome starts with page 1. For a larger group,
// further pages need further calls.
void SocialGroup::SyncGroupMemberPageListByGroupID(const std::string& groupId, int page, int limit) {
  constexpr int kEverybody = -1;
  auto request = Managing<sdk::MemberListByPageReq>(groupId);
  request.set_filter(kEverybody);
  request.mutable_pagination()->set_page(page);
  request.mutable_pagination()->set_limit(limit);
  Send("group.member.list.by.page", request);
}

void SocialGroup::GetGroupRecommend(std::string_view route) {
  auto request = New<sdk::RecommendGroupsReq>();
  request.set_opuserid(SocialHelper::UserId());
  Send(route, request);
}

void SocialGroup::SearchGroup(const std::string& keyword, GroupType type) {
  // Searches the type that the caller names, so the message isn't built by New, which would put in
  // kCurGroupType.
  Send("group.search", sdk::SearchGroupsReq({.keyword = keyword, .grouptype = int(type)}));
}

void SocialGroup::GetGroupInfo(const std::string& groupId) {
  Send("group.info", Managing<sdk::GetGroupsInfoReq>(groupId));
}

}  // namespace game
