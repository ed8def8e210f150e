/*
 * Sends friendship requests to the server and applies what it pushes back to the local tables of
 * friends and applications. The requests change nothing locally: rows are written when a sync, a
 * list or a notification arrives through HandlePushMsg. Whole lists go through Store, which makes
 * the table match and reports the differences, while notifications alter single rows. User details
 * that come along go to UsersMgr before the listeners are called. The red dot is counted from the
 * database, so it is refreshed after the write.
 */
#include "game/socialsdk/friends/Friend.h"

#include "game/protocol/Bounds.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {
namespace {

// Also the mark by which SearchResult knows its answers, so no other look-up under the same event
// may ask for pages of this size.
constexpr int kSearchResults = 10;

template <class Request>
Request AboutFriend(const std::string& userId) {
  Request request;
  *request.mutable_commid() = SocialHelper::SelfCommId();
  // Set after the copy above, which would otherwise overwrite it.
  request.mutable_commid()->set_touserid(userId);
  return request;
}

void ShowTip(const std::string& key) { SocialSdk::Get().showTipFunc.Raise(key); }

template <class T>
struct Changes {
  std::vector<T> added, deleted, changed;
};

// Makes the table hold these records.
template <class T>
Changes<T> Store(const std::vector<T>& records, std::string T::*key) {
  DB& db = SocialSdk::Db();
  const std::vector<T> stored = db.Query<T>().All();
  // Added and changed items index into records, deleted ones into stored. An empty list of records
  // therefore deletes every stored row.
  const WSUtils::DiffResult diff = WSUtils::CheckDiff(records, stored, key);
  Changes<T> changes;
  db.Transaction([&] {
    // emplace_back returns the copy it has just made, so the record written is the same one that
    // the caller later reports to the listeners.
    for (const int i : diff.aInBNot) db.InsertItem(changes.added.emplace_back(records[i]));
    for (const int i : diff.bInANot) db.DeleteItem(changes.deleted.emplace_back(stored[i]));
    for (const int i : diff.changes) db.UpdateItem(changes.changed.emplace_back(records[i]));
  });
  return changes;
}

}  // namespace

// --- Requests ---

bool Friend::AddFriend(const std::string& userId) {
  return WSUtils::SendEvent("friend.add", AboutFriend<sdk::AddFriendReq>(userId));
}

// The stored application stays as it is until the server's notification reaches
// OnFriendApplyNotify. The one who asked is the request's touserid, since the answer goes to them.
void Friend::OptFriendApplication(const std::string& fromUserId, int handleResult) {
  auto request = AboutFriend<sdk::AddFriendResponseReq>(fromUserId);
  request.set_handleresult(handleResult);
  WSUtils::SendEvent("friend.response", request);
}

void Friend::OptAllFriendApplication(int handleResult) {
  WSUtils::SendEvent("friend.response.all", sdk::AddFriendResponseAllReq({.handleresult = handleResult}));
}

// The friend's row is removed in OnFriendDeletedNotification, not here.
void Friend::DeleteFriend(const std::string& userId) {
  WSUtils::SendEvent("friend.delete", AboutFriend<sdk::DeleteFriendReq>(userId));
}

void Friend::SearchUser(const std::string& text) {
  sdk::GetUsersReq request({.operationid = SocialHelper::UserId(), .content = text});
  request.mutable_pagination()->set_pagenumber(1);
  request.mutable_pagination()->set_shownumber(kSearchResults);
  WSUtils::SendEvent("user.info", request);
}

std::optional<sdk::GetUsersResp> Friend::SearchResult(const sdk::GeneralMsgData& reply) {
  sdk::GetUsersResp found;
  // Look-ups have the same event, but ask for no such page.
  if (reply.event() != "user.info" || !found.ParseFromString(reply.data()) ||
      found.pagination().shownumber() != kSearchResults)
    return std::nullopt;
  Bound(found);
  return found;
}

void Friend::GetRecommendFriends(const sdk::RequestPagination& pagination) {
  sdk::GetUsersReq request({.operationid = SocialHelper::UserId()});
  *request.mutable_pagination() = pagination;
  WSUtils::SendEvent("user.recommend", request);
}

// Counts what is stored, so it must run after an application has been written. A count of zero is
// sent as well.
void Friend::RefreshRedDot() {
  SocialSdk::SendEventRedDot(SocialSdk::RedDotKey_FriendsApplication,
                             int(FriendDB::GetActiveApplicationList().size()));
}

// --- Lists ---

void Friend::HandlePushMsg(const sdk::GeneralMsgData& push) {
  const std::string &event = push.event(), &data = push.data();
  // These two come before the test for refusals, because their error code is what the player is to
  // be told about.
  if (event == "friend.add" || event == "friend.response") return ErrorTip(push.errcode());
  // A refused list must not get as far as Store, which would take missing entries for deleted
  // ones.
  if (WSUtils::IsRefusal(push.errcode())) return;
  if (event == "topic.friend.sync") return WSUtils::Hand(data, *this, &Friend::OnHandleSync);
  if (event == "friend.notification") return WSUtils::Hand(data, *this, &Friend::OnHandleNotifyMessages);
  if (event == "friend.list") return WSUtils::Hand(data, *this, &Friend::OnHandleList);
  if (event == "friend.apply.list") return WSUtils::Hand(data, *this, &Friend::OnHandleApplyList);
}

void Friend::ErrorTip(int errCode) {
  if (errCode == Constant::MyFriendReachLimit) ShowTip("friend_reach_limit");
  if (errCode == Constant::OtherFriendReachLimit) ShowTip("other_friend_reach_limit");
}

void Friend::OnHandleSync(const sdk::SyncFriendResp& sync) {
  OnSyncFriendInfoList(sync.friendinfolist());
  OnSyncFriendRequestList(sync.friendpmanagerequestlist());
}

void Friend::OnHandleList(const sdk::GetFriendListResp& reply) {
  OnSyncFriendInfoList(reply.friendinfolist());
}

void Friend::OnHandleApplyList(const sdk::GetFriendApplyListResp& reply) {
  OnSyncFriendRequestList(reply.friendrequestlist());
}

// A LocalFriend is made from the user id alone, so the details are handed to UsersMgr first and
// are there when a listener looks the friend up. The signals wait until Store has finished its
// transaction.
void Friend::OnSyncFriendInfoList(const Repeated<sdk::FriendInfo>& list) {
  SocialSdk::UsersMgr().UpdateUserInfos(list);
  std::vector<LocalFriend> friends;
  for (const sdk::FriendInfo& info : list) friends.push_back({info.frienduser().userid()});
  const Changes changes = Store(friends, &LocalFriend::friendUserID);
  listener.onFriendListAdded.Raise(changes.added);
  listener.onFriendListDeleted.Raise(changes.deleted);
  listener.onFriendInfoListChanged.Raise(changes.changed);
}

void Friend::OnSyncFriendRequestList(const Repeated<sdk::FriendRequest>& list) {
  SocialSdk::UsersMgr().UpdateUserInfos(list);
  const Changes changes =
      Store(Transfer::AdaptAll<LocalFriendRequest>(list), &LocalFriendRequest::fromUserID);
  RefreshRedDot();
  listener.onApplicationListAdded.Raise(changes.added);
  listener.onApplicationListDeleted.Raise(changes.deleted);

  std::vector<LocalFriendRequest> accepted, rejected, others;
  // Only rows that were already stored are sorted by result: 1 goes to accepted, -1 to rejected,
  // and anything else is told as added once more. onApplicationListAdded can thus be raised twice
  // for one list, the second time only if there is something in it.
  for (const LocalFriendRequest& request : changes.changed)
    (request.handleResult == Constant::AcceptApplication   ? accepted
     : request.handleResult == Constant::RejectApplication ? rejected
                                                           : others)
        .push_back(request);
  if (!accepted.empty()) listener.onApplicationListAccepted.Raise(accepted);
  if (!rejected.empty()) listener.onApplicationListRejected.Raise(rejected);
  if (!others.empty()) listener.onApplicationListAdded.Raise(others);
}

// --- Notifications ---

void Friend::OnHandleNotifyMessages(const sdk::TipsComm& tips) {
  // Takes methods with different parameter types. The detail is read as the type the method
  // expects, so each case has to name the method that fits its tip. Other tips do nothing.
  const auto hand = [&](auto function) { WSUtils::Hand(tips.detail(), *this, function); };
  switch (tips.tipstype()) {
    case sdk::FriendApplicationApprovedNotification:
    // Both share a method because the message itself carries the result.
    case sdk::FriendApplicationRejectedNotification:
      return hand(&Friend::OnFriendApplyNotify);
    case sdk::FriendApplicationNotification:
      return hand(&Friend::OnFriendApplicationNotification);
    case sdk::FriendAddedNotification:
      return hand(&Friend::OnFriendAddedNotification);
    case sdk::FriendDeletedNotification:
      return hand(&Friend::OnFriendDeletedNotification);
    case sdk::FriendInfoUpdatedNotification:
      return hand(&Friend::OnFriendInfoUpdatedNotification);
    case Constant::MultiFriendAddedTips:
      return hand(&Friend::OnMulFriendAddedNotification);
    case Constant::MultiFriendApplicationResultTips:
      return hand(&Friend::OnMultiFriendApplyResult);
  }
}

// Here `from` is who has answered, and `to` who had asked.
void Friend::OnFriendApplyNotify(const sdk::FriendApplicationResultTips& tips) {
  // Only the player's own answers matter here, as applications are stored under the one who asked.
  // When player A accepts B, from is A, to is B, and the row of B is changed.
  if (!SocialHelper::IsSelf(tips.fromuserid())) return;
  ModifyFriendApplication(tips.touserid(), tips.handleresult());
  if (tips.handleresult() == Constant::AcceptApplication) ShowTip("agree_friend_tips");
}

void Friend::OnMultiFriendApplyResult(const sdk::MultiFriendApplicationResultTips& tips) {
  // The player's own id among those who asked has no row to change, so it is skipped.
  for (const std::string& id : tips.touseridlist())
    if (!SocialHelper::IsSelf(id)) ModifyFriendApplication(id, tips.handleresult());
}

void Friend::OnFriendApplicationNotification(const sdk::FriendApplicationTips& tips) {
  SocialSdk::UsersMgr().UpdateUserInfo(tips.fromtouser());
  const auto request = Transfer::Adapt<LocalFriendRequest>(tips.fromtouser());
  // Someone who asks again replaces their earlier application instead of adding a second one.
  SocialSdk::Db().InsertOrReplace(request);
  RefreshRedDot();
  listener.onApplicationAdded.Raise(request);
}

void Friend::OnFriendAddedNotification(const sdk::FriendAddedTips& tips) {
  UpdateLocalFriend(tips.friend_());
}

void Friend::OnFriendInfoUpdatedNotification(const sdk::FriendUpdatedTips& tips) {
  UpdateLocalFriend(tips.friend_());
}

void Friend::OnMulFriendAddedNotification(const sdk::MultiFriendAddedTips& tips) {
  for (const sdk::FriendInfo& info : tips.friendlist()) UpdateLocalFriend(info);
}

void Friend::OnFriendDeletedNotification(const sdk::FriendDeletedTips& tips) {
  // Picks whose row goes. If the player A deletes B, the target is B. If B deletes A, the target
  // is A, so with reciprocalUnfriend the one who acted, B, is taken instead. Without it the
  // look-up is for A, and B stays a friend.
  const bool otherLeaves =
      SocialSdk::Get().getFriendConfig().reciprocalUnfriend && !SocialHelper::IsSelf(tips.opuserid());
  const std::optional<LocalFriend> gone =
      FriendDB::GetFriend(otherLeaves ? tips.opuserid() : tips.targetuserid());
  // Nobody by that id is a friend, for instance when the notification comes twice, so there is
  // neither a signal nor a tip.
  if (!gone) return;
  SocialSdk::Db().DeleteItem(*gone);
  listener.onFriendDeleted.Raise(*gone);
  ShowTip("delete_friend_tips");
}

void Friend::UpdateLocalFriend(const sdk::FriendInfo& info) {
  // Added and updated notifications both end here, and the table decides which it is. A friend
  // already stored is only told as changed, so a repeated notification inserts no second row.
  const LocalFriend one{SocialSdk::UsersMgr().UpdateUserInfo(info).userID};
  if (FriendDB::IsFriend(one.friendUserID)) return listener.onFriendInfoChanged.Raise(one);
  SocialSdk::Db().InsertItem(one);
  listener.onFriendAdded.Raise(one);
}

void Friend::ModifyFriendApplication(const std::string& fromUserId, int handleResult) {
  // An answer to an application that isn't stored is dropped, without a signal.
  if (!FriendDB::GetApplication(fromUserId)) return;
  const LocalFriendRequest request{fromUserId, handleResult};
  SocialSdk::Db().UpdateItem(request);
  // After the update, so that the answered application is counted in its new state, and before the
  // listeners hear of it.
  RefreshRedDot();
  if (handleResult == Constant::AcceptApplication) listener.onApplicationAccepted.Raise(request);
  if (handleResult == Constant::RejectApplication) listener.onApplicationRejected.Raise(request);
}

}  // namespace game
