/*
 * Keeps the rows of each friends page and carries out what the player does with the people on
 * them. The ids come from the social client's store, less those whose removal or answer is still
 * underway; Query passes them on to the game server, and each raise of onCounters_ makes the
 * handler in Init rebuild the friend, request and clan pages from store and cache together.
 * Changes by the player are mostly shown at once, before the server has answered, and a failing
 * reply corrects them. Init has to run first, since without its subscriptions no reply would reach
 * a page.
 */
#include "game/social/FriendsDataManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Numbers.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/net/core/HttpClient.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/features/company.pb.h"
#include "game/rules/SocialRules.h"
#include "game/rules/TaskType.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/friends/UserInfoCache.h"
#include "game/social/profile/ProfileEditors.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/groups/SocialGroup.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

using enum FriendPageType;

// Without those whom the player is leaving.
std::vector<std::string> FriendIds() {
  std::vector<std::string> ids;
  for (LocalFriend& stored : FriendDB::GetFriendList()) ids.push_back(std::move(stored.friendUserID));
  // The store may still hold somebody whose removal is underway. With A, B and C stored and a
  // request to delete B on its way, A and C are left.
  for (const auto& left : Underway::All<sdk::DeleteFriendReq>("friend.delete"))
    std::erase(ids, left.commid().touserid());
  return ids;
}

// Without those who have just got an answer: a refusal brings them back.
std::vector<std::string> ApplicantIds() {
  std::vector<std::string> ids;
  for (LocalFriendRequest& request : FriendDB::GetActiveApplicationList())
    ids.push_back(std::move(request.fromUserID));
  for (const auto& answer : Underway::All<sdk::AddFriendResponseReq>("friend.response"))
    std::erase(ids, answer.commid().touserid());
  return ids;
}

// Without the player.
std::vector<std::string> ClanMemberIds() {
  std::vector<std::string> ids;
  const std::optional<LocalGroup> clan = ClanHandler::GetLocalClan();
  // Without a clan the list is empty, which makes Query refresh the pages at once instead of
  // asking the server.
  if (!clan) return ids;
  for (LocalGroupMember& member : GroupDB::GetGroupMemberListByGroupID(clan->groupID))
    if (member.userID != Run::Get<GameManager>().MyUserId()) ids.push_back(std::move(member.userID));
  return ids;
}

// Whatever isn't Fans falls to Following, so a type that comes from a message has to be checked
// before, as GetFollowInfo does.
FriendPageType PageOf(FollowReqType type) { return type == FollowReqType::Fans ? Fans : Following; }

// Name and face are taken from the social client, so that the news needn't wait for the game
// server's answer.
void TellOf(std::string_view news, const std::string& userId) {
  PeopleNews::Tell(news, VMTransfer::Transfer(SocialSdk::UsersMgr().GetUserInfo(userId)));
}

// Whether any of them has a new level, name or face.
bool TakeNews(FriendPage& rows, const UserInfoCache& told) {
  // Only these three decide the result. A row in which something else has changed is still
  // updated, but doesn't make the function return true.
  const auto looks = [](const FriendItemData& shown) {
    return std::tuple(shown.Level, shown.Nickname, shown.FaceURL);
  };
  bool isNew = false;
  for (FriendItemModel& row : rows) {
    const ws::UserInfo* known = told.KnownUserInfo(row.ItemData.FriendID);
    // Somebody of whom the cache knows nothing keeps the row as it is.
    if (!known) continue;
    const FriendItemData before = std::exchange(row.ItemData, FriendItemData::Of(*known));
    isNew |= looks(before) != looks(row.ItemData);
  }
  return isNew;
}

// Passes the answer through, so that checks can be chained with &&: the first that fails gives the
// notice and the later ones stay silent.
bool IsAllowedOrTell(bool isAllowed) {
  if (!isAllowed) Toast("friend_quest_accept_failed");
  return isAllowed;
}

}  // namespace

void FriendsDataManager::Init() {
  subscriptions_ += onCounters_.Subscribe([this] {
    RefreshFriendPanelData();
    RefreshApplyPanelData();
    UpdateFriendGuildPanelData();
    // Whoever asks for help is told of once and leaves the set. The others stay in it and are
    // looked at again at each raise, as the answer about them may not have come yet.
    std::erase_if(changed_, [this](const std::string& id) {
      const bool asks = GetUserInfoEx(id).orderishelp();
      if (asks) TellOf("Received_plea_from", id);
      return asks;
    });
    // The recommended people are in neither the friend list nor the clan, so this page can't be
    // rebuilt from ids. Its rows are brought up to date in place, and the event goes out only when
    // a visible part differs.
    if (TakeNews(pages_[FriendPageType::AddFriend], *this))
      Publish(EventFriendRefrsh{FriendPageType::AddFriend});
  });
  // Each may get a gift again.
  subscriptions_ += Subscribe<NewDay>([this](const NewDay&) {
    RefreshAllFriendInfo();
    RequestGetFriendGuildPanelData();
  });
  ListenToSocialClient();
  QueryUserInfosForType({Run::Get<GameManager>().MyUserId()}, QueryUserInfoType::userInfo);

  constexpr int kWorldSession = 8;
  if (const std::optional<LocalGroup> world = ClanHandler::GetLocalWorldGroup())
    SocialController::Instance().chatHandler.GetHistoryMessageListFromServer(world->groupID, kWorldSession);
}

void FriendsDataManager::ListenToSocialClient() {
  subscriptions_ += SocialSdk::Get().showTipFunc.Subscribe([](const std::string& key) {
    // Other keys are dropped without a notice.
    if (key == "friend_reach_limit" || key == "other_friend_reach_limit") Toast(key);
  });

  Friend::Listener& on = SocialSdk::FriendMod().listener;
  // A change of one friend asks the server about that one alone, not about the whole list.
  for (auto* change : {&on.onFriendAdded, &on.onFriendDeleted, &on.onFriendInfoChanged})
    subscriptions_ += change->Subscribe(
        [this](const LocalFriend& one) { Query({one.friendUserID}, QueryUserInfoType::friendInfo); });
  // This only marks the friend. Whether they ask for help is read from the cache when onCounters_
  // is raised next.
  subscriptions_ +=
      on.onFriendInfoChanged.Subscribe([this](const LocalFriend& one) { changed_.insert(one.friendUserID); });
  subscriptions_ += on.onFriendAdded.Subscribe([this](const LocalFriend& one) {
    // They are friends now, so HasAsked must no longer hold for them.
    askedAt_.erase(one.friendUserID);
    // The id is in the set only when AskForFriendship found that the other one had asked too. It
    // showed no notice then, so the notice is due here.
    if (accepted_.erase(one.friendUserID)) return Toast("agree_friend_tips");
    // Else it was the player who has just agreed.
    const std::optional<LocalFriendRequest> theirs = FriendDB::GetApplication(one.friendUserID);
    // A rejected application may still be in the store. It doesn't count as the origin of this
    // friendship: then, as with no application at all, the other one has said yes to the player.
    if (!theirs || theirs->handleResult == Constant::RejectApplication)
      TellOf("Received_yes_from", one.friendUserID);
  });
  subscriptions_ += on.onApplicationAdded.Subscribe(
      [](const LocalFriendRequest& request) { TellOf("Received_request_from", request.fromUserID); });
  for (auto* change : {&on.onFriendListAdded, &on.onFriendListDeleted, &on.onFriendInfoListChanged})
    subscriptions_ += change->Subscribe([this](const auto& some) {
      // A batch asks about all friends again, unlike a single change. An empty one changes nothing
      // and costs no request.
      if (!some.empty()) RefreshAllFriendInfo();
    });
  for (auto* change : {&on.onApplicationAdded, &on.onApplicationDeleted, &on.onApplicationAccepted,
                       &on.onApplicationRejected})
    subscriptions_ += change->Subscribe([this](const LocalFriendRequest&) { RefreshAllApplyFriendInfo(); });
  for (auto* change : {&on.onApplicationListAdded, &on.onApplicationListDeleted,
                       &on.onApplicationListAccepted, &on.onApplicationListRejected})
    subscriptions_ += change->Subscribe([this](const auto& some) {
      if (!some.empty()) RefreshAllApplyFriendInfo();
    });

  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onReceiveMsg.Subscribe(
      [this](const sdk::GeneralMsgData& reply) {
        // While the request was underway, ApplicantIds and FriendIds left the person out. The rows
        // are built again with the reply, so somebody whom the store still holds comes back.
        if (reply.event() == "friend.response") RefreshApplyPanelData();
        if (reply.event() == "friend.delete") RefreshFriendPanelData();
      });
  // The game server told their names and faces before they chose new ones.
  subscriptions_ += SocialController::Instance().socialSdkMsgDispatcher.onUserInfoUpdate.Subscribe(
      [this](const EventUserInfoUpdate& event) {
        bool isNew = false;
        for (const LocalUser& user : event.localUser) {
          const auto known = UserInfoDic.find(user.userID);
          // Those not in the cache need no change: Describe takes their name and face from the
          // social client anyway.
          if (known == UserInfoDic.end()) continue;
          ws::UserInfo& info = *known->second.mutable_userinfo();
          // The social client keeps the face as text, the game server as a number. Text that is no
          // number leaves the face as it was.
          const int face = ParseNumber<int>(user.faceURL).value_or(info.faceurl());
          isNew |= info.nickname() != user.nickname || info.faceurl() != face;
          info.set_nickname(user.nickname);
          info.set_faceurl(face);
        }
        // Raised once after the loop, so that many changed users cause a single rebuild of the
        // pages.
        if (isNew) onCounters_.Raise();
      });

  SocialGroup::Listener& clan = SocialController::Instance().group.listener;
  // Dropping the page publishes nothing. PanelDatas gives an empty page until
  // UpdateFriendGuildPanelData has built it again.
  for (auto* change : {&clan.onGroupMemberAdded, &clan.onGroupMemberDeleted})
    subscriptions_ += change->Subscribe([this](const LocalGroupMember&) { pages_.erase(GuildFriend); });
  subscriptions_ +=
      clan.onGroupBeInvited.Subscribe([this](const LocalGroupInvite&) { RefreshApplyPanelData(); });
  subscriptions_ +=
      clan.onJoinedGroupsChange.Subscribe([this](const LocalGroup&) { RefreshApplyPanelData(); });
}

// --- Limits ---

void FriendsDataManager::SetFriendConfig(std::vector<int> systemUserIds, int maxFriendNum,
                                         int maxFriendRequestNum) {
  systemFriends_ = std::move(systemUserIds);
  // A limit of 0 counts as not given and becomes DefaultFriendMaxNum. Before this has been called
  // both limits are 0, and the checks below refuse everything.
  maxFriendNum_ = maxFriendNum != 0 ? maxFriendNum : DefaultFriendMaxNum;
  maxFriendRequestNum_ = maxFriendRequestNum != 0 ? maxFriendRequestNum : DefaultFriendMaxNum;
}

bool FriendsDataManager::CheckIsSendFriendRequest() const {
  // Counted on the page, not in the store, so the page must have been built. With a limit of 100,
  // 99 sent requests still allow another and 100 don't.
  const auto sent =
      std::ranges::count(PanelDatas(FriendRequest), FriendRequestState::Sent, &FriendItemModel::State);
  return IsAllowedOrTell(sent < maxFriendRequestNum_) && CheckIsAcceptFriendRequest();
}

bool FriendsDataManager::CheckIsAcceptFriendRequest() const {
  return IsAllowedOrTell(std::ssize(PanelDatas(CurrentFriend)) < maxFriendNum_);
}

bool FriendsDataManager::ShowOnlineTime() {
  // A setting that doesn't start with a number gives 0 and so hides the time.
  return std::atoi(Run::Get<GameManager>().ClientExCfg("showFriendOnlineTime").c_str()) != 0;
}

// --- Pages ---

const FriendPage& FriendsDataManager::PanelDatas(FriendPageType page) const {
  // Reading a page that was never built must not create it, and the caller needs a reference that
  // outlives the call.
  static const FriendPage kEmpty;
  const auto found = pages_.find(page);
  return found == pages_.end() ? kEmpty : found->second;
}

// The pointer leads into the page's vector. It must not be kept across a change of that page.
const FriendItemModel* FriendsDataManager::Find(FriendPageType page, const std::string& userId) const {
  for (const FriendItemModel& row : PanelDatas(page))
    if (row.ItemData.FriendID == userId) return &row;
  return nullptr;
}

void FriendsDataManager::SetPage(FriendPageType page, FriendPage rows) {
  // Stored before the event goes out, so that listeners already read the new rows.
  pages_[page] = std::move(rows);
  Publish(EventFriendRefrsh{page});
}

// Until the game server has answered, name and face are the social client's.
FriendItemData FriendsDataManager::Describe(const std::string& userId) const {
  const ws::UserInfoEx& known = GetUserInfoEx(userId);
  FriendItemData data = FriendItemData::Of(
      known.has_userinfo() ? known.userinfo()
                           : VMTransfer::Transfer(SocialSdk::UsersMgr().GetUserInfo(userId)));
  // These three stand beside the user info, not in it. GiveGift relies on this line: it sets the
  // count to 1 in the cache, and the next rebuild marks the friend as having had a gift.
  data.SendLimitGift = known.sendgiftcount() > 0;
  data.IsOrderHelp = known.orderishelp();
  data.IntimacyCount = known.intimacycount();
  return data;
}

void FriendsDataManager::Query(std::vector<std::string> userIds, QueryUserInfoType type) {
  // With nobody to ask about there would be no answer to wait for. Raising the signal here still
  // rebuilds the pages, so that the last applicant or friend to go also vanishes from the page.
  if (userIds.empty())
    onCounters_.Raise();
  else
    QueryUserInfosForType(std::move(userIds), type);
}

void FriendsDataManager::RefreshModuleData() {
  RefreshAllFriendInfo();
  GetFriendRecommendList();
  RefreshAllApplyFriendInfo();
  PullInitFansRequest(FollowReqType::Fans);
  PullInitFansRequest(FollowReqType::Follow);
}

void FriendsDataManager::RefreshAllFriendInfo() { Query(FriendIds(), QueryUserInfoType::friendInfo); }
void FriendsDataManager::RefreshAllApplyFriendInfo() { Query(ApplicantIds(), QueryUserInfoType::userInfo); }
void FriendsDataManager::RequestGetFriendGuildPanelData() {
  Query(ClanMemberIds(), QueryUserInfoType::groupInfo);
}

// The system friends first, in the order of the configuration.
void FriendsDataManager::RefreshFriendPanelData() {
  FriendPage rows;
  // An id for which UserNumber gives 0 gets no row, and so doesn't count towards the limit of
  // friends.
  for (const std::string& id : FriendIds())
    if (UserNumber(id) != 0) rows.push_back({CurrentFriend, Describe(id)});
  // The sort key is the place in systemFriends_, and those not in it share its end. With system
  // friends 7, 3 and the list 5, 3, 9, 7 the order becomes 7, 3, 5, 9: the stable sort keeps 5
  // before 9.
  std::ranges::stable_sort(rows, {}, [this](const FriendItemModel& row) {
    return std::ranges::find(systemFriends_, UserNumber(row.ItemData.FriendID));
  });
  SetPage(CurrentFriend, std::move(rows));
  Publish(PushUpdateTask{{TaskType::NewSendGift, TaskType::ReturnGift}});
}

void FriendsDataManager::RefreshApplyPanelData() {
  FriendPage rows;
  for (const std::string& id : ApplicantIds()) {
    const bool isSent = id == Run::Get<GameManager>().MyUserId();
    rows.push_back(
        {FriendRequest, Describe(id), isSent ? FriendRequestState::Sent : FriendRequestState::Received});
  }
  // Invitations share the page with requests for friendship. The row carries the invitation
  // itself, by which the two can be told apart.
  for (const LocalGroupInvite& invite : TeamInviteHandler::Waiting())
    rows.push_back({FriendRequest, Describe(invite.inviterUserID), FriendRequestState::Received, invite});
  // Counted before the rows are moved away, and set before SetPage publishes. Two requests from
  // others, one sent by the player and one invitation make 3.
  redPoint = int(std::ranges::count(rows, FriendRequestState::Received, &FriendItemModel::State));
  SetPage(FriendRequest, std::move(rows));
}

void FriendsDataManager::UpdateFriendGuildPanelData() {
  FriendPage rows;
  for (const std::string& id : ClanMemberIds()) rows.push_back({GuildFriend, Describe(id)});
  SetPage(GuildFriend, std::move(rows));
}

// --- Friends ---

FriendItemData FriendsDataManager::GetFriendItemDataById(const std::string& userId) const {
  const FriendItemModel* row = Find(CurrentFriend, userId);
  return row ? row->ItemData : FriendItemData();
}

bool FriendsDataManager::AddFriend(const std::string& userId) {
  return SocialSdk::FriendMod().AddFriend(userId);
}
void FriendsDataManager::DeleteFriend(const std::string& userId) {
  // The removal is underway from here on, so FriendIds leaves the person out and the rebuild below
  // takes the row away without waiting for the reply.
  SocialSdk::FriendMod().DeleteFriend(userId);
  RefreshFriendPanelData();
}

void FriendsDataManager::AskForFriendship(const std::string& userId, std::function<void()> onAsked) {
  // The limits come first, so that nobody has to choose a name for a request that would be
  // refused. The lambda holds copies of both arguments, since it may run long after this call, and
  // it goes through all the checks again.
  if (!CheckIsSendFriendRequest() ||
      SetNameDialog::AskTheNameless([=, this] { AskForFriendship(userId, onAsked); }))
    return;
  // When nothing could be sent, nothing is recorded either: the recommendation stays and onAsked
  // isn't called.
  if (!AddFriend(userId)) return Toast("reconnect");
  // Who has asked the player too is a friend as soon as the server hears of it.
  if (FriendDB::IsAsking(userId))
    accepted_.insert(userId);
  else
    Toast("friend_add_friend_toast");
  askedAt_[userId] = DateUtil::NewDate();
  // The row is taken out in place, without an event for the page.
  std::erase_if(pages_[FriendPageType::AddFriend],
                [&](const FriendItemModel& row) { return row.ItemData.FriendID == userId; });
  // Comes last, so that the callback finds HasAsked true and the row gone.
  if (onAsked) onAsked();
}

bool FriendsDataManager::HasAsked(const std::string& userId) const {
  constexpr int kTimeToAnswer = 600;
  const auto asked = askedAt_.find(userId);
  // Asked at 1000, this holds up to 1599 and no longer at 1600. An old entry does no harm and
  // stays until it is overwritten or the two become friends.
  return asked != askedAt_.end() && DateUtil::NewDate() < asked->second + kTimeToAnswer;
}

void FriendsDataManager::FriendRequestHandle(const std::string& userId, int handleResult) {
  // Only accepting needs a name; a refusal goes out at once.
  if (handleResult == Constant::AcceptApplication &&
      SetNameDialog::AskTheNameless([=, this] { FriendRequestHandle(userId, handleResult); }))
    return;
  // With the answer underway, ApplicantIds leaves the person out, so the rebuild below removes the
  // row and lowers redPoint.
  SocialSdk::FriendMod().OptFriendApplication(userId, handleResult);
  RefreshApplyPanelData();
}

void FriendsDataManager::SearchFriend(const std::string& text) {
  const bool isSelf = text == Run::Get<GameManager>().MyUserId();
  isSelf ? Toast("friend_quest_failed_oneself") : SocialSdk::FriendMod().SearchUser(text);
}

void FriendsDataManager::GetFriendRecommendList() {
  WebsocketClient::SendEvent("friend.recommend.list", ws::FriendRecommendReq());
}

void FriendsDataManager::OnGetFriendRecommendResp(const ws::PushRecommendFriend& message) {
  FriendPage rows;
  for (const ws::UserInfo& user : message.userinfolist())
    rows.push_back({FriendPageType::AddFriend, FriendItemData::Of(user)});
  SetPage(FriendPageType::AddFriend, std::move(rows));
}

// --- Gifts and likes ---

void FriendsDataManager::GiveGift(const std::string& userId) {
  SendGiftModule& gifts = GameManager::SendGiftModule();
  if (gifts.FriendGiftCounts < 1) return Toast("cannot_given_gifts_not_enough_times");
  gifts.SendFriendSendGiftReqToSever(UserNumber(userId));
  // Taken off before the server has agreed, so that quick taps can't give more than are left.
  // SendFriendGift adds it again on an error.
  --gifts.FriendGiftCounts;
  // Must precede the rebuilds, which read it through Describe. Somebody not yet in the cache gets
  // an entry without user info, for which Describe still uses the social client's name and face.
  UserInfoDic[userId].set_sendgiftcount(1);
  // A friend may be in the clan as well, so both pages have to show the gift.
  RefreshFriendPanelData();
  UpdateFriendGuildPanelData();
  // This question is answered after the gift: the answer brings the new intimacy, or the button back.
  QueryUserInfosForType({userId}, QueryUserInfoType::friendInfo);
}

void FriendsDataManager::SendFriendGift(const ws::Resp& resp) {
  SendGiftModule& gifts = GameManager::SendGiftModule();
  // GiveGift has already taken this gift off, so after a success the number is right as it stands.
  const int left = gifts.FriendGiftCounts;
  if (resp.pushdata().errcode() == 0) {
    // The receiver is read from the request that this reply belongs to.
    const int to = Underway::Answered<ws::FriendSendGiftReq>().friendid();
    return Intimacy::TellDeed(
        std::to_string(to), LanguageHelper::Format(left > 0 ? "have_given_gifts" : "have_no_gift_times", left,
                                                   gifts.GivenToday(), gifts.GiftsADay()));
  }
  // Only the counter is put back here. The mark on the friend is corrected by the answer to the
  // question that GiveGift sent after the gift.
  ++gifts.FriendGiftCounts;
  Publish(EventFriendRefrsh{CurrentFriend});
  Publish(EventFriendRefrsh{GuildFriend});
  Toast("gift_one_friend");
}

void FriendsDataManager::FriendLike(const std::string& userId) {
  WebsocketClient::SendEvent("friend.like", ws::FriendLikeReq({.touserid = userId}));
}

void FriendsDataManager::OnPlan(const ws::FriendsPlan& plan) {
  // Replaces the former plan with that user as a whole. No row changes; the event lets views read
  // the new plan through PlanWith.
  plans_[plan.user().userid()] = {{plan.instead().begin(), plan.instead().end()}, plan.heart()};
  Publish(EventFriendRefrsh{CurrentFriend});
}

// --- Follows and fans ---

void FriendsDataManager::RequestFollows(FollowReqType type, int offset) {
  WebsocketClient::SendEvent("social.follow.info",
                             ws::GetFollowInfoReq({.querytype = int(type), .offset = offset}));
}

void FriendsDataManager::PullFansRequest(FollowReqType type) const {
  // The number of rows held is the offset of the next part: with 40 rows the server is asked from
  // 40 on.
  RequestFollows(type, int(PanelDatas(PageOf(type)).size()));
}

void FriendsDataManager::GetFollowInfo(const ws::GetFollowInfoResp& reply) {
  const auto type = FollowReqType(reply.querytype());
  // PageOf would put any other type on the Following page.
  if (type != FollowReqType::Follow && type != FollowReqType::Fans) return;
  const FriendPageType page = PageOf(type);
  const bool isFirst = reply.offset() == 0;
  // A reply with offset 0 starts the list anew, while later parts are added to it. That is why
  // PullInitFansRequest can also undo a wrong local change.
  if (isFirst) pages_[page].clear();

  EventFriendRefrsh change{page};
  for (const ws::UserInfo& user : reply.userinfo()) {
    // Parts may overlap when the list has changed between two requests, so whoever is on the page
    // already is skipped.
    if (Find(page, user.userid())) continue;
    pages_[page].push_back({page, FriendItemData::Of(user)});
    // Only later parts name their new rows; after a first part the list in the event stays empty.
    if (!isFirst) change.NewFriendItems.push_back(pages_[page].back());
  }
  // Ids are compared as text, so "10" comes before "9". Sorting waits until here because the new
  // rows in the event are copied from the page's end.
  std::ranges::sort(pages_[page], {},
                    [](const FriendItemModel& row) -> const std::string& { return row.ItemData.FriendID; });
  Publish(change);
}

// The lists aren't part of the server's state.
void FriendsDataManager::OnFollowAction(const ws::Resp& resp) {
  // After a success the pages are right already, as SendFansChengReq changed them when it sent the
  // request. An error fetches both lists from the start.
  if (resp.pushdata().errcode() == 0) return;
  PullInitFansRequest(FollowReqType::Fans);
  PullInitFansRequest(FollowReqType::Follow);
}

void FriendsDataManager::SendFansChengReq(const ws::UserInfo& user, FansActionType action) {
  WebsocketClient::SendEvent("social.follow.action",
                             ws::UserFollowActionReq({.otherid = user.userid(), .optype = int(action)}));

  // Remove concerns somebody who follows the player; the other actions concern those whom the
  // player follows.
  FriendPage& rows = pages_[action == FansActionType::Remove ? Fans : Following];
  // Done for Follow too, so that following somebody twice leaves one row. The new row stands at
  // the end until the next GetFollowInfo sorts the page.
  std::erase_if(rows, [&](const FriendItemModel& row) { return row.ItemData.FriendID == user.userid(); });
  if (action == FansActionType::Follow) rows.push_back({Following, FriendItemData::Of(user)});
  // Both are told though only one page has changed: whether a fan is followed back is read from
  // the Following page by IsFollowerById.
  Publish(EventFriendRefrsh{Fans});
  Publish(EventFriendRefrsh{Following});

  Toast(action == FansActionType::Follow   ? "friend_follow_toast"
        : action == FansActionType::Remove ? "friend_remove_follower_toast"
                                           : "friend_unFollow_toast");
}

// --- Chat ---

void FriendsDataManager::SetFriendChatPanelDta(ConversationViewModel conversation) {
  chat_ = std::move(conversation);
  isChatPanelOpen_ = true;
}

void FriendsDataManager::ClearFriendChatPanelData(const std::string& userId) {
  // Another user's conversation may have been set in the meantime and must stay. The panel still
  // counts as open, but GetFriendChatPanelData gives null without a conversation.
  if (chat_ && chat_->userID == userId) chat_.reset();
}

}  // namespace game
