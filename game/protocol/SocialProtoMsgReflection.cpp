/*
 * Finds the protobuf descriptor of a message of the social server by its number. The number is the
 * place in one long list of types, which kDescriptors turns at compile time into an array of
 * functions; Message picks one of them and calls it. Nothing is searched, and nothing is kept here
 * between calls. The order of the list is therefore what gives a number its meaning: with a type
 * put in ahead of UserInfo, which has number 5, UserInfo would become 6 and the later ones would
 * shift too.
 */
#include "game/protocol/SocialProtoMsgReflection.h"

#include "game/protocol/Social.h"

// In the messages' own namespace, since some of them share their name with a class of the game or the engine.
namespace social_sdk_ws {

using google::protobuf::Descriptor;

// Each type adds the address of its static descriptor function, not the descriptor: the address is
// a constant for the compiler, while the descriptor exists only at run time. A name in the list
// that has no such function doesn't compile. The size comes from the number of types, so it needs
// no care when one is added.
template <class... Messages>
constexpr std::array<const Descriptor* (*)(), sizeof...(Messages)> kDescriptors = {Messages::descriptor...};

// Places count from 0; a new message goes to the end.
constexpr auto& kSchema = kDescriptors<
    GroupInfo, GroupRole, RoleInfo, GroupInfoForSet, GroupMemberFullInfo, UserInfo, GroupInfoWithOpUserInfo,
    FilterOptInfo, UserWatchInfo, UserWatchlistTips, UserInfoUpdateReq, UserInfoUpdateResp, UserInfoQueryReq,
    UserInfoQueryResp, UserInfoListQueryReq, UserInfoListQueryResp, SyncUserInfoResp, SyncUserStatusResp,
    FriendInfo, BlackInfo, GroupRequest, FriendRequest, PullMessageBySeqListReq, PullMessageBySeqListResp,
    GetMaxAndMinSeqReq, GetMaxAndMinSeqResp, UserSendMsgResp, MsgData, OfflinePushInfo, MsgDataResp, TipsComm,
    GroupCreatedTips, GroupInfoSetTips, JoinGroupApplicationTips, MemberQuitTips, GroupApplicationRespTips,
    GroupOwnerTransferredTips, MemberKickedTips, MemberAddedTips, BeInvitedToGroupTips,
    MemberBeInvitedToGroupTips, MemberEnterTips, GroupDismissedTips, GroupMemberMutedTips,
    GroupMemberCancelMutedTips, GroupMutedTips, GroupCancelMutedTips, GroupMemberInfoSetTips, GroupSwitchTips,
    GroupRoleAddedTips, GroupRoleAssignedTips, GroupRoleUpdateTips, GroupRoleDelTips, GroupRoleCancelTips,
    GroupListInfo, SyncGroupResp, FriendApplication, FromToUserID, FriendApplicationTips,
    FriendApplicationCanceledTips, FriendApplicationResultTips, MultiFriendApplicationResultTips,
    FriendAllApplicationResultTips, FriendAddedTips, MultiFriendAddedTips, FriendDeletedTips,
    FriendUpdatedTips, BlackAddedTips, BlackDeletedTips, FriendInfoChangedTips, SyncFriendResp,
    UserInfoUpdatedTips, ConversationUpdateTips, ConversationSetPrivateTips, SyncConversationResp,
    DeleteMessageTips, RequestPagination, ResponsePagination, CommonResp, Req, SendMsgReq,
    PullMsgBySeqListReq, SeqList, GetMsgMaxAndMinSeqReq, Resp, GeneralMsgData, PullMsgBySeqListResp,
    MsgDataList, PushMinAndMaxReq, GetMsgMaxAndMinSeqResp, MaxAndMinSeq, SyncServerTimeResp,
    GroupAddMemberInfo, CreateGroupReq, CreateGroupResp, SetGroupInfoReq, SetGroupInfoResp, JoinGroupReq,
    JoinGroupResp, QuitGroupReq, QuitGroupResp, TransferGroupOwnerReq, TransferGroupOwnerResp,
    GetGroupApplicationListReq, GetGroupApplicationListResp, GroupApplicationResponseReq,
    GroupApplicationResponseResp, GetUserReqApplicationListReq, GetUserReqApplicationListResp,
    GetJoinedGroupListReq, GetJoinedGroupListResp, GetGroupMemberListReq, GetGroupMemberListResp,
    GetGroupMembersInfoReq, GetGroupMembersInfoResp, MemberListByPageReq, Pagination, MemberListByPageResp,
    Id2Result, AddUserToGroupReq, AddUserToGroupResp, KickGroupMemberReq, KickGroupMemberResp,
    GetGroupsInfoReq, GetGroupsInfoResp, SetGroupMemberInfoReq, SetGroupMemberInfoResp, RecommendGroupsReq,
    RecommendGroupsResp, InviteUserToGroupReq, InviteUserToGroupResp, ResponseBeInvitedToGroupReq,
    ResponseBeInvitedToGroupResp, GroupSwitchReq, GroupSwitchResp, GroupRoleAddReq, GroupRoleGetAllReq,
    GroupRoleAddResp, GroupRoleGetAllResp, GroupAssignRoleReq, GroupAssignRoleResp, GroupRoleUpdateReq,
    GroupRoleUpdateResp, GroupRoleDelReq, GroupRoleDelResp, GroupRoleCancelReq, GroupRoleCancelResp,
    SearchGroupsReq, SearchGroupsResp, CommID, GetFriendListReq, GetFriendListResp, AddFriendReq,
    AddFriendResp, CancelAddFriendReq, CancelAddFriendResp, DeleteFriendReq, DeleteFriendResp,
    GetFriendApplyListReq, GetFriendApplyListResp, AddFriendResponseReq, AddFriendResponseResp,
    AddFriendResponseAllReq, GetSelfApplyListReq, GetSelfApplyListResp, GetBlacklistReq, GetBlacklistResp,
    AddBlacklistReq, AddBlacklistResp, RemoveBlacklistReq, RemoveBlacklistResp, GetUsersReq, CmsUser,
    GetUsersResp, GetAllConversationsReq, GetAllConversationsResp, BatchSetConversationsReq,
    BatchSetConversationsResp, DelConversationReq, DelConversationResp, GroupCreateMsg, MemberEnterMsg,
    MemberQuitMsg, MemberKickedMsg, MemberRoleUpdateMsg, AvatarAddSync, AvatarChangeReq, NicknameChangeReq,
    TranslateMsg, ServerInfo, ServerMemberInfo, ProtoRequestMsg, protoResponseMsg, GetChatLogReq,
    GetChatLogResp, CustomRecommendFriendResp, Conversation, ConversationBootSyncResp, ConversationQueryReq,
    ConversationQueryResp, ConversationFieldUpdateReq, ConversationBatchGetSeqReq,
    ConversationBatchGetSeqResp, PullMessageBySeqsReq, SeqRange, PullMsgs, PullMessageBySeqsResp,
    ConversationSeqs, GetSeqMessageReq, GetSeqMessageResp>;

}  // namespace social_sdk_ws

namespace game {

// Stops the build when the list and kMessageCount disagree, so a new message needs a change in
// both. It compares the counts alone: two types that changed places, or one put in the middle
// along with a higher count, would pass unnoticed.
static_assert(social_sdk_ws::kSchema.size() == SocialProtoMsgReflection::kMessageCount);

// Valid numbers go from 0 to kMessageCount - 1; 0 gives GroupInfo and 1 gives GroupRole. The
// descriptor belongs to protobuf and lasts as long as the program, so a caller may keep the
// pointer and must not delete it.
const google::protobuf::Descriptor* SocialProtoMsgReflection::Message(int index) {
  // A place beyond the end makes at() throw std::out_of_range. A negative index does so too, since
  // it turns into a huge unsigned number.
  return social_sdk_ws::kSchema.at(index)();
}

}  // namespace game
