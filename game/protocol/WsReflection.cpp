/*
 * Finds the protobuf descriptor of a message by its place in the server's schema. The message
 * types are written out in order as template arguments, which become a constant array with one
 * function pointer for each place. Message picks a pointer by index and calls it, so protobuf is
 * asked for a descriptor only when a caller wants one, not while the table is set up. A
 * placeholder type fills the places without a message and answers null, which keeps the later
 * messages at their numbers. Position is the sole link between number and message, so the order of
 * the list must not change.
 */
#include "game/protocol/WsReflection.h"

#include "game/protocol/Game.h"

// In the messages' own namespace, since some of them share their name with a class of the game or the engine.
namespace game_social_sdk {

using google::protobuf::Descriptor;

// Holds the place of a message that this client doesn't have.
struct Absent {
  // The signature has to be the one that protobuf generates for a message's static descriptor(),
  // because the table below stores both as the same pointer type. No object of this type is ever
  // made; only the function's address is used. A template argument list may repeat a type, so this
  // one struct serves several places: five in a row after ThemeCard and two after PurchaseResp.
  // Taking one of them out would move every later message down by one. Should such a message
  // become available, its name replaces the Absent at its own place, and the length stays the
  // same.
  static const Descriptor* descriptor() { return nullptr; }
};

// Expands the list into one pointer for each type, in the order of the arguments, and takes the
// array's length from the list as well. Messages::descriptor has no parentheses, so nothing is
// called here: an address is a constant expression, while the call is left for run time. Each name
// must be a complete type, so a forward declaration of a message is not enough. In the list below
// Req gets place 0, SendMsgReq 1 and Resp 5. Names that differ only in case are separate messages:
// SeqList stands at 3 and seqList at 39.
template <class... Messages>
constexpr std::array<const Descriptor* (*)(), sizeof...(Messages)> kDescriptors = {Messages::descriptor...};

// Places count from 0; a new message goes to the end.
constexpr auto& kSchema = kDescriptors<
    Req, SendMsgReq, PullMsgBySeqListReq, SeqList, GetMsgMaxAndMinSeqReq, Resp, GeneralMsgData,
    PullMsgBySeqListResp, MsgDataList, GetMsgMaxAndMinSeqResp, MaxAndMinSeq, SyncServerTimeResp,
    PullSeqFinishResp, PushMsgBySeqList, CommonItem, GroupInfo, GroupInfoWithDetails, ServerType, ServerInfo,
    GroupInfoForSet, GroupMemberFullInfo, PublicUserInfo, RecommendFriendInfo, UserInfo, QueryUserInfoReq,
    QueryUserInfoResp, UserInfoEx, FriendInfo, BlackInfo, GroupRequest, Department, OrganizationUser,
    DepartmentMember, UserDepartmentMember, UserInDepartment, PullMessageBySeqListReq,
    PullMessageBySeqListResp, PullMessageHistoryListReq, PullMessageHistoryListResp, seqList,
    GetMaxAndMinSeqReq, GetMaxAndMinSeqResp, UserSendMsgResp, MsgData, AttachmentElemList, AttachmentElem,
    UserElemList, UserElem, MentionRoleElemList, MentionRoleElem, MessageQuote, QuoteMessage, Field,
    EmbedList, Embed, Thumbnail, Reaction, ReactionElement, OfflinePushInfo, TipsComm, GroupCreatedTips,
    GroupInfoSetTips, JoinGroupApplicationTips, MemberQuitTips, GroupMembersInviteLiveKitTips,
    GroupApplicationAcceptedTips, GroupApplicationRejectedTips, GroupOwnerTransferredTips, MemberKickedTips,
    MemberInvitedTips, MemberEnterTips, GroupDismissedTips, GroupMemberMutedTips, GroupMemberCancelMutedTips,
    GroupMutedTips, GroupCancelMutedTips, GroupMemberInfoSetTips, OrganizationChangedTips, FriendApplication,
    FromToUserID, FriendApplicationTips, FriendInviteLiveKitTips, FriendApplicationApprovedTips,
    FriendApplicationRejectedTips, FriendAddedTips, FriendDeletedTips, BlackAddedTips, BlackDeletedTips,
    FriendInfoChangedTips, UserInfoUpdatedTips, UserOnlineStatusUpdatedTips, ConversationUpdateTips,
    ConversationSetPrivateTips, DeleteMessageTips, RequestPagination, ResponsePagination, SignalReq,
    SignalResp, InvitationInfo, ParticipantMetaData, SignalInviteReq, SignalInviteReply,
    SignalInviteInGroupReq, SignalInviteInGroupReply, SignalCancelReq, SignalCancelReply, SignalAcceptReq,
    SignalAcceptReply, SignalHungUpReq, SignalHungUpReply, SignalRejectReq, SignalRejectReply, DelMsgListReq,
    DelMsgListResp, ServerMemberFullInfo, ServerGroupCreatedTips, ServerGroupInfoSetTips,
    ServerMemberQuitTips, ServerGroupDismissedTips, ServerMemberKickedTips, ServerMemberJoinedTips,
    ServerDismissedTips, RowData, ColumnData, SyncTableData, CompareData, SyncTableDataReq, SyncTableEventReq,
    ServerChannelTypeInfo, GetForumPostListReq, ForumPostList, GetResourceReq, UpgradeStoreReq,
    SellStoreItemsReq, MakeProductReq, CollectProductReq, PushUserProductInfo, ProductInfo,
    UnlockProductSlotReq, UnlockProductSlotResp, GetRoomResourceReq, UserResource, GetResourceListResp,
    SearchResourceListResp, SearchResourceReq, GetUserResourceRecommendReq, UserCurrency, GetUserCurrencyReq,
    GetUserCurrencyResp, UpdateUserCurrencyReq, UpdateUserCurrencyResp, CommonResp, FriendInviteMMORoomTips,
    Item, ItemList, GetUserBagReq, GetUserBagResp, AddUserBagItem, DelUserBagItem, AiPaintData, AiPaintResp,
    GetAiPaintPromptReq, GetAiPaintPromptResp, GetAIPaintModelListReq, PaintModel, GetAIPaintModelListResp,
    GetUserResourceRecommendResp, UpdateResourceReq, UpdateResourceResp, LikeResourceReq, LikeResourceResp,
    DeleteResourceReq, DeleteResourceResp, ParseVideoUrlReq, ParseVideoUrlResp, ChatCompletionMessage,
    TalkToChatGPTReq, TalkToChatGPTResp, AddUserFeedbackReq, Unit, UnitConfig, UnitLock, ExpLevel,
    ExpLevelConfig, GetGameConfigReq, TimeConfig, TimeConfigItem, TimeInternalConfig, BaseConfig,
    GetGameConfigResp, ConfigItem, GameConfig, ItemToGold, ModuleConfig, GetUserAssetReq, GetUserAssetResp,
    DecorationHandbookInfo, LockRegion, UserLevelInfo, UserOrderInfo, OrderSlotInfo, UserProductInfo,
    OperateUnitList, MultiOperateUnitReq, ProductInitInfo, MultiOperateUnitResp, CollectUnitReq,
    CollectionResult, CollectUnitResp, BuildFinish, UserAssets, PushTimeSycChange, WeatherConfig,
    DurationConfig, WeatherInternalConfig, PushUserUnitListResp, Reward, PushForBuildFinish,
    PushForProductFinish, PushForUserResourceChange, UserResourceChange, PushUnitChange,
    PushUnitLockListChange, RefreshPlaneOrderReq, RefreshPlaneOrderResp, SubmitPlaneOrderReq,
    SubmitPlaneOrderResp, PushUserUpgradeInfo, OrderSlotPlaceRequest, OrderSlotPlaceResponse,
    OrderSlotCollectRequest, OrderSlotCollectResponse, PushForOrderInfo, UnlockOrderReq, UnlockOrderResp,
    ReadNewUnlockUnitReq, PushForUserTask, TaskList, Task, PushUserDailyTask, ChestInfo,
    GetDailyTaskChestRwdReq, GetDailyTaskBoxRwdResp, PushDailyTaskChange, GetDailyTaskRwdReq,
    GetDailyTaskRwdResp, PushIslandDailyTask, GetTaskRwdReq, ThemeCardInfo, ThemeCard, Absent, Absent, Absent,
    Absent, Absent, ExchangeResourcesReq, ExchangeResourcesResp, ExchangeTimeReq, MultiMakeProductReq,
    MultiMakeProductResp, ProductInfoWithUniqueId, MultiCollectProductReq, AddFriendReq, DeleteFriendReq,
    AddFriendResponseReq, SearchFriendReq, SearchFriendResp, GetFriendListReq, GetFriendListResp,
    GetFriendApplyListReq, GetFriendApplyListResp, FriendRequest, UpdateFriendApplication,
    ReadFriendRequestReq, GetFriendAssetReq, GetFriendAssetResp, VisitUserSelfInfoReq, VisitUserSelfInfoResp,
    FriendLikeReq, FriendLikeInfo, GetUserInfoResp, UpdateUserInfoReq, GuideUserReq, GuideUserFinishReq,
    UserGuide, MedalInfo, MedalStageInfos, MedalStageInfo, MedalTaskInfo, GetMedalReq, GetMedalResp,
    GetMedalTaskReq, GetMedalTaskResp, GetMedalInfoReq, GetMedalInfoResp, MedalTaskTipMessage, ReadMailReq,
    ReadMailResp, PushUserExperience, ExperienceInfo, GetMailRewardReq, GetMailRewardResp, DelMailReq,
    DelMailResp, PushFailureMailId, PushMailBoxInfo, MailInfo, MailContent, MailQuickOpt, UnlockMapInfo,
    UnlockMapReq, UnlockMapResp, FinishUnlockMapReq, PushForUserUnitStoreChange, PushServerTimeToClientReq,
    PushServerTimeToClientResp, GetBPRewardReq, GetBPScoreReq, GetBPScoreResp, DailyRefreshReq,
    DailyRefreshResp, BpPushInfo, BpInfo, BpDetail, BpChestConfig, BpRewardConfig, BpChallengeTaskConfig,
    BpChestOpenReq, BpChestOpenResp, TaskCommonInfo, TaskConditionInfo, TaskActionReq, GetTaskRecordReq,
    GetTaskRecordResp, TaskRecordInfo, TaskIdleReq, BobSendGiftReq, ItemInfo, PushChangeTaskInfo,
    PushBuffInfo, Buff, PushBuffInfoAll, PushUserProductInfoList, Npc, NpcConfig, NpcPlan, Plan, UserEvent,
    GetNpcTipsReq, GetNpcTipsResp, NpcEventInfo, GetDailySignRewardReq, PushDailySignInfo, PushNpcTaskInfo,
    FinishNpcTaskReq, RefreshNpcTaskReq, PushRateGuide, RateInfo, StartGamePlay, StartGamePlayResp,
    PlayDataActionReq, DataAction, PlayDataActionResp, PlayDataFindReq, PlayDataFindResp, PlayDataChestReq,
    PlayDataChestResp, GamePlayEvent, GamePlayEventResp, GamePlayData, GamePlayDataChange,
    PlayDataExchangeReq, GamePlayModel, CommonItemInfo, BaitInfo, RefreshOrderSlotReq, RefreshOrderSlotRsp,
    EnterHarborOrderPageReq, EnterHarborOrderPageRsp, PushHarborOrderRefreshTime, OrderRefreshTime,
    SlotMuiltPlaceReq, NPCChestReq, NPCChestResp, NPCChestLimit, PushNpcChestInfo, PushGemShopInfo,
    GemShopItem, GemShopReq, GemShopResp, GiftPanelInfo, GiftPackageInfo, UserReportResourceReq,
    PushGiftPackage, UserTriggerGiftPackageReq, PurchaseReq, PurchaseResp, Absent, Absent, GameUserProg,
    ProgDataItem, StageInfo, ProgClaimReq, FriendSendGiftReq, FriendSendGiftResp, GetFriendSendGiftReq,
    GetFriendSendGiftResp, PushSendGiftInfo, SendGiftInfo, SendFriendGiftInfo, SendFriendGiftCount,
    PushSendHelperGiftInfo, SendFriendHelpGiftInfo, GetFriendHelpSendGiftReq, GetFriendHelpSendGiftResp,
    GetUserHelpGiftReq, GetUserHelpGiftResp, UserFollowActionReq, GetFollowInfoReq, GetFollowInfoResp,
    PushUpgradeCvc, UserTradeUnlockSlotReq, UserTradeUnlockSlotResp, UserTradeShelveReq, UserTradeShelveResp,
    UserTradeUnshelveReq, UserTradeUnshelveResp, UserTradeOpenAdReq, UserTradeOpenAdResp, UserTradeBuy,
    UserTradeBuyResp, PushUserTradeInfo, TradeBuyPermitCntReq, TradeBuyPermitCntResp, PushUserTradeChange,
    WorldTradeReq, WorldTradeResp, WorldTradeData, GemExchangeAdTimeReq, PushAdInfoChange, GetTradeRwdReq,
    GetTradeRwdResp, UserTradeData, TradeData, NpcInfo, SkillInfo, PushNpcInfo, NpcLevelUpReq, NpcLevelUpResp,
    BuildTime, PushBuildTimeChange, AskFriendHelpOrderReq, AskFriendHelpOrderResp, HelpFriendFinishOrderReq,
    HelpFriendFinishOrderResp, HelpFriendSendGiftReq, HelpFriendSendGiftResp, AskFriendHelpGiftCount,
    PushCloverChestInfo, CloverExchangeBox, CloverExchangeBoxReq, CloverExchangeBoxResp, GetUserSendGiftReq,
    GetUserSendGiftResp, GetPersonalLeagueRankReq, GetPersonalLeagueRankResp, PersonalLeagueRankInfo,
    PushPersonalLeagueSeasonRwd, SeasonRwd, PushUserLeagueInfo, PushUserLeagueInfos,
    GetPersonalLeagueRankRespV2, LeagueRankInfo, PushLeagueInfoChange, PushLeagueStatusInfo, LeagueStatusInfo,
    GetLeagueRewardReq, GetNewMedalInfosReq, GetNewMedalInfosRsp, MedalInfoV2, PushNewMedalChange,
    ReportProgressReq, ReportProgressResp, PushEnterGame, PushKickOutGame, GetAiDetectiveListReq,
    GetAiDetectiveListResp, AiDetectiveData, GetAiDetectiveDetailReq, GetAiDetectiveDetailResp,
    AiDetectiveDetailData, SentChatMsgReq, SentChatMsgResp, ClearChatHistoryReq, ClearChatHistoryResp,
    PushUserOtherDeviceLogin, PushNpcStealData, UnitMount, PropsInfo, NpcStealDataWithSelf, NpcStealData,
    NpcStealReq, NpcStealRsp, NpcStealRecallReq, NpcStealRecallRsp, NpcStealRewardReq, NpcStealRewardResp,
    NpcStealDriveReq, NpcStealDriveResp, PushOtherNpcStealRecallResp, PushSelfNpcStealDriveResp,
    NpcDealStealDriveReq, NpcDealStealDriveRsp, PushTurntableInfos, PushTurntableInfo, TurnRewardInfo,
    TurnProgressRwdInfo, TurnConfig, TurnRwd, TurnProgressRwd, TurnDrawReq, TurnDrawResp,
    CommonItemInfoWithRewardLevel, GetTurnBoxProgressReq, GetTurnBoxProgressResp, PushNewSocialNotify,
    PageInfo, GetSocialNotifyListReq, GetSocialNotifyListResp, SocialNotifyInfo, ReadSocialNotifyReq,
    ReadSocialNotifyResp, PushOfflineSettings, OfflineSetting, SetPushOfflineSettingsReq,
    SetPushOfflineSettingsResp, PushCareerMasterInfo, CareerMasterInfo, UpgradeCareerMasterInfoReq,
    UpgradeCareerMasterInfoResp, PushNewTaskInfo, PushNpcProductInfo, NpcProductInfo, NpcProductReq,
    NpcProductResp, NpcProductHarvestReq, NpcProductHarvestResp, NpcCancelProductReq, NpcCancelProductResp,
    PushNpcDialogData, NpcDialogData, NpcGetDialogRwdReq, NpcGetDialogRwdResp, NpcSkinSaveReq,
    NpcSkinSaveResp, NpcBuySkinReq, NpcBuySkinResp, PushActivityInfo, ActivityInfo, ActivityRewardReq,
    ActivityRewardResp, ActivityLevel, GetActivityInfoReq, GetActivityInfoResp, ActivityChangePush,
    ActivityListConfigConfData, ActivityRewardConfigConfData, GetGuildLeagueReq, GetGuildLeagueRankResp,
    GuildLeagueInfo, GuildLeagueRankInfo, GuildInfo, GetGuildLeagueHistoryReq, GetGuildLeagueHistoryResp,
    RoomLevelRank, RankCount, IslandMakeCollectReq, IslandMakeCollectResp, GetIslandInfoReq,
    GetIslandInfoResp, IslandGoodInfo, PushIsLandGenItem, EnergyInfo, PushPutItemOnGroundReq,
    PushPutItemOnGroundResp, ResourceSync, AssetMeta, PushProductUpdateInfo, ChangeNpcEnergyReq,
    NpcSkillLevelUpReq, ChangeNpcTargetReq, NpcEnergyInfo, ChangeNpcTargetResp, FriendRecommendReq,
    PushRecommendFriend, PushTmpStoreInfo, TmpItemToStoreReq, BuildingResourceCollect, BuildingUpdate,
    NpcTriggerDialogReq, GetUserMessageInfoReq, MsgInfo, GetUserMessageInfoResp, SendUserMessageReq,
    UserChangeMessageReq, PushUserMessageChange, PushUserState, UnlockRegionReq, UnlockRegionResp,
    BuildingOperateMapReq, OperateData, PushMaterialInfo, LifeInfo, LifeRecord, PushBuildActivityInfo,
    HelpData, HelpReturnRwd, HelpRequestInitiateReq, HelpQueryContent, HelpQueryContentResp, HelpContent,
    HelpClickReq, CustomMsg, HelpInitiate>;

}  // namespace game_social_sdk

namespace game {

// Stops the build when the list and the count in the header disagree, for instance when a message
// is added at the end but kMessageCount remains 624. With one more message both have to become
// 625, and the new message's place is 624. Callers can thus loop from 0 to below kMessageCount and
// meet every place, the last being 623, HelpInitiate. Only the length is compared: two swapped
// names, or one inserted while another is dropped, still compile although the numbers then lead to
// other messages. The order therefore has to be checked by eye whenever the list is edited.
static_assert(game_social_sdk::kSchema.size() == WsReflection::kMessageCount);

// There are two different outcomes without a message, and callers have to tell them apart. A place
// held by Absent is a valid index and returns null, so a loop over the whole schema must test the
// result before using it. An index outside the schema returns nothing at all but ends in an
// exception. A descriptor that is returned belongs to protobuf, so the caller must not delete it.
// Asking again for the same place gives the same pointer, as protobuf keeps one descriptor for
// each generated message type.
const google::protobuf::Descriptor* WsReflection::Message(int index) {
  // The first parentheses look up the function pointer and the last pair calls it. Plain square
  // brackets would read past the table on a bad index, whereas at() checks it and throws
  // std::out_of_range. That one check covers negative numbers too: the int is converted to the
  // array's unsigned size type, so -1 becomes the largest value of that type and fails just as 624
  // does. For index 3 the table yields the address of SeqList::descriptor, and the call then
  // returns the descriptor of SeqList.
  return game_social_sdk::kSchema.at(index)();
}

}  // namespace game
