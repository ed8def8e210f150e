// Asks for friendship, answers and ends it, and keeps FriendDB in step with the server. Reached as
// SocialSdk::FriendMod().
#pragma once
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/friends/FriendDB.h"

namespace game {

class Friend {
 public:
  struct Listener {
    Signal<const LocalFriend&> onFriendAdded, onFriendDeleted, onFriendInfoChanged;
    Signal<const LocalFriendRequest&> onApplicationAdded, onApplicationDeleted, onApplicationAccepted,
        onApplicationRejected;
    // A whole list has come. Added, deleted and changed are told even when there are none.
    Signal<const std::vector<LocalFriendRequest>&> onApplicationListAdded, onApplicationListDeleted,
        onApplicationListAccepted, onApplicationListRejected;
    Signal<const std::vector<LocalFriend>&> onFriendListAdded, onFriendListDeleted, onFriendInfoListChanged;
  };
  Listener listener;

  // A full list on either side comes back through SocialSdk's showTipFunc.
  // False when it is lost.
  bool AddFriend(const std::string& userId);
  // 1 accepts, -1 rejects.
  void OptFriendApplication(const std::string& fromUserId, int handleResult);
  void OptAllFriendApplication(int handleResult);
  void DeleteFriend(const std::string& userId);
  // The dispatcher's onReceiveMsg hears the answer.
  void SearchUser(const std::string& text);
  // What a search has found. None for other messages, such as answers to the social client's own look-ups.
  static std::optional<sdk::GetUsersResp> SearchResult(const sdk::GeneralMsgData& reply);
  // Answered through User's onUserRecommend.
  void GetRecommendFriends(const sdk::RequestPagination& pagination);

  void RefreshRedDot();
  void HandlePushMsg(const sdk::GeneralMsgData& push);

 private:
  void OnHandleSync(const sdk::SyncFriendResp& sync);
  void OnHandleList(const sdk::GetFriendListResp& reply);
  void OnHandleApplyList(const sdk::GetFriendApplyListResp& reply);
  void ErrorTip(int errCode);

  void OnHandleNotifyMessages(const sdk::TipsComm& tips);
  void OnFriendApplyNotify(const sdk::FriendApplicationResultTips& tips);
  void OnFriendApplicationNotification(const sdk::FriendApplicationTips& tips);
  void OnFriendAddedNotification(const sdk::FriendAddedTips& tips);
  void OnFriendDeletedNotification(const sdk::FriendDeletedTips& tips);
  void OnFriendInfoUpdatedNotification(const sdk::FriendUpdatedTips& tips);
  void OnMulFriendAddedNotification(const sdk::MultiFriendAddedTips& tips);
  void OnMultiFriendApplyResult(const sdk::MultiFriendApplicationResultTips& tips);

  void UpdateLocalFriend(const sdk::FriendInfo& info);
  void ModifyFriendApplication(const std::string& fromUserId, int handleResult);
  void OnSyncFriendInfoList(const Repeated<sdk::FriendInfo>& list);
  void OnSyncFriendRequestList(const Repeated<sdk::FriendRequest>& list);
};

}  // namespace game
