// The words and numbers of the social socket, which its client and its server share.
#pragma once
#include <string>
#include <string_view>

namespace game {

struct ChatConst {
  // What a conversation's owner wants of its messages.
  static constexpr int ReceiveMessage = 0, NotReceiveMessage = 1, ReceiveNotNotifyMessage = 2;
  // Lists show the first three.
  static constexpr int MsgStatusSending = 1, MsgStatusSendSuccess = 2, MsgStatusSendFailed = 3,
                       MsgStatusHasDeleted = 4, MsgStatusFiltered = 5, MsgStatusRevoked = 6;
  // Who made a message.
  static constexpr int UserMsgType = 100, SysMsgType = 200;
  static constexpr auto WorldRecvID = "WorldChannel", SysSendId = "SysChannel", EmailSendId = "EmailChannel";
  static constexpr auto Single = "single_", Group = "group_", SuperGroup = "super_group_",
                        Notification = "notification_";
  // Session types.
  static constexpr int SingleChatType = 1, GroupChatType = 2, SuperGroupChatType = 3,
                       NotificationChatType = 4, ClanChatType = 5, TeamChatType = 6, WorldChannelChatType = 8;
  static constexpr int GroupChatTypes[] = {GroupChatType, ClanChatType, TeamChatType, WorldChannelChatType};
  // Options of a message. One that is absent is on.
  static constexpr auto History = "history", Persistent = "persistent", IsOfflinePush = "offlinePush",
                        IsUnreadCount = "unreadCount", IsConversationUpdate = "conversationUpdate",
                        IsSenderSync = "senderSync", IsNotPrivate = "notPrivate",
                        IsSenderConversationUpdate = "senderConversationUpdate",
                        IsSenderNotificationPush = "senderNotificationPush";
  // What "conversation.field.update" changes.
  static constexpr int FieldRecvMsgOpt = 1, FieldIsPinned = 2, FieldAttachedInfo = 3, FieldIsPrivateChat = 4,
                       FieldGroupAtType = 5, FieldIsNotInGroup = 6, FieldEx = 7, FieldUnread = 8;

  static constexpr bool IsGroupChatType(int sessionType) {
    for (const int type : GroupChatTypes)
      if (type == sessionType) return true;
    return false;
  }
};

// The kinds of messages and notifications that aren't here are those of the protocol: sdk::Text.
struct Constant {
  static constexpr int Success_0 = 0, Success = 1, Success_200 = 200, Error_220 = 220, Error_400 = 400,
                       Error_601 = 601,  // the other has ended the friendship
      Error_1004 = 1004,
                       Error_1009 = 1009,  // no friend
      Error_1022 = 1022, Kick_2002 = 2002;
  static constexpr int GroupReachedMemberLimit = 1012, MyFriendReachLimit = 1013,
                       OtherFriendReachLimit = 1014, PlayerJoinedAnotherGroup = 1018;
  // Kinds of frames.
  static constexpr int WSGetNewestSeq = 1001, WSPullMsgBySeqList = 1002, WSSendSignalMsg = 1004,
                       WSPushMsg = 2001, WSKickOnlineMsg = 2002, WsLogoutMsg = 2003,
                       WsSetBackgroundStatus = 2004, WSDataError = 3001;
  static constexpr int Face = 115, NewAt = 123, HybridContent = 126, RevokeV3 = 127, DeleteV3 = 128;
  static constexpr int SingleTipBegin = 200, AcceptFriendApplicationTip = 201, AddFriendTip = 202,
                       RefuseFriendApplicationTip = 203, SetSelfInfoTip = 204;
  static constexpr int NotifyBegin = 1000, NotifyEnd = 2000;
  static constexpr int MultiFriendAddedTips = 1214, MultiFriendApplicationResultTips = 1215,
                       ConversationChangeNotification = 1300, MemberAddedNotification = 1509,
                       GroupBeInvitedNotification = 1519, GroupInviteRespNotification = 1520,
                       GroupMuteSwitchNotification = 1521, GroupInviteSwitchNotification = 1522,
                       GroupRecommendSwitchNotification = 1523, GroupRoleAdded = 1524,
                       GroupRoleUpdated = 1525, MemberRoleUpdateNotification = 1526,
                       GroupNotificationEnd = 1599;
  static constexpr int AcceptApplication = 1, UnhandledApplication = 0, RejectApplication = -1;
  static constexpr int SwitchOff = 0, SwitchOn = 1;
  static constexpr auto ContentKeyConvSeq = "convSeq";
};

enum class GroupType { Group = 0, Team = 1, Clan = 2, WorldChannel = 4 };

// The lower the number, the higher the rank; but the roles that a group adds itself begin at GroupCustom.
struct GroupRoleType {
  static constexpr int GroupOwner = 1, GroupManager = 50, GroupMember = 99, GroupCustom = 101;
};

// The bits of a role's power, and those of them that players can change.
enum class RolePowerType {
  GroupMangeApplication,
  GroupMangeKick,
  GroupMangeMemberChange,
  GroupModInfo,
  GroupModRole,
  GroupInvite
};
enum class GroupRolePerm { GroupApplication, GroupKick, GroupMemberRoleModify, GroupInfoModify };

constexpr int kClanMemberLimit = 50, kClanRoleLimit = 5, kClanBadges = 28;

// "si_3_20" for both of the two, and "sg_5_77" for a group.
std::string SingleConversationId(int oneUser, int otherUser);
std::string GroupConversationId(int sessionType, std::string_view groupId);
int SessionTypeOf(GroupType type);

}  // namespace game
