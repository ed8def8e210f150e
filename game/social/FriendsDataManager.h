// The pages of the friends window. Who is a friend, asks to be one or is in the clan comes from the social
// client's store; all else from the game server. Each change of a page is told by EventFriendRefrsh.
#pragma once
#include "game/guild/bridge/VMTransfer.h"
#include "game/net/core/HttpClient.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/rules/SocialRules.h"
#include "game/shell/BaseModule.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/UserInfoCache.h"

namespace game_social_sdk {
class FriendsPlan;
}

namespace game {

class FriendsDataManager : public BaseModule, public UserInfoCache {
 public:
  static constexpr int DefaultFriendMaxNum = 100;

  FriendsDataManager() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  // --- Limits. A check that fails tells the player ---
  void SetFriendConfig(std::vector<int> systemUserIds, int maxFriendNum, int maxFriendRequestNum);
  bool CheckSystemFriend(int userId) const { return std::ranges::count(systemFriends_, userId) > 0; }
  int GetMaxFriendNum() const { return maxFriendNum_; }
  int GetMaxFriendRequestNum() const { return maxFriendRequestNum_; }
  bool CheckIsSendFriendRequest() const;
  bool CheckIsAcceptFriendRequest() const;
  static bool ShowOnlineTime();

  // --- Pages ---
  const FriendPage& PanelDatas(FriendPageType page) const;
  // Each asks the server for what it knows of those on the page.
  void RefreshModuleData();
  void RefreshAllFriendInfo();
  void RefreshAllApplyFriendInfo();
  void RequestGetFriendGuildPanelData();
  int redPoint = 0;  // so many wait for an answer

  // --- Friends ---
  bool IsFriendById(const std::string& userId) const { return Find(FriendPageType::CurrentFriend, userId); }
  bool CheckIsCurFriend(const std::string& userId) const { return IsFriendById(userId); }
  // Empty for who is no friend.
  FriendItemData GetFriendItemDataById(const std::string& userId) const;
  // False when that can't be sent.
  static bool AddFriend(const std::string& userId);
  // The same for a button: with the check, and a notice either way, at the latest when they are friends. The
  // nameless choose a name first, so that the other one learns who asks.
  void AskForFriendship(const std::string& userId, std::function<void()> onAsked = {});
  // Lately, by such a button: its like needn't be offered again.
  bool HasAsked(const std::string& userId) const;
  void DeleteFriend(const std::string& userId);
  // 1 accepts, -1 rejects, 0 leaves it open.
  void FriendRequestHandle(const std::string& userId, int handleResult);
  // For the player's own id there is only a notice.
  static void SearchFriend(const std::string& text);
  static void GetFriendRecommendList();
  void OnGetFriendRecommendResp(const ws::PushRecommendFriend& message);

  // --- What the player and a friend build ---
  JointPlan PlanWith(const std::string& userId) const { return ValueOr(plans_, userId); }
  void OnPlan(const ws::FriendsPlan& plan);

  // --- Gifts and likes ---
  // With a notice when none is left today.
  void GiveGift(const std::string& userId);
  void SendFriendGift(const ws::Resp& resp);
  static void FriendLike(const std::string& userId);

  // --- Follows and fans ---
  static void PullInitFansRequest(FollowReqType type) { RequestFollows(type, 0); }
  void PullFansRequest(FollowReqType type) const;
  void OnFollowAction(const ws::Resp& resp);
  void GetFollowInfo(const ws::GetFollowInfoResp& reply);
  // The player follows them.
  bool IsFollowerById(const std::string& userId) const { return Find(FriendPageType::Following, userId); }
  // Holds at once, with a notice.
  void SendFansChengReq(const ws::UserInfo& user, FansActionType action);

  // All who ask the player for something that takes a yes or no: for friendship, or to join them.
  void RefreshApplyPanelData();

  // --- The conversation that the chat is to open with ---
  void SetFriendChatPanelDta(ConversationViewModel conversation);
  // Null while there is none.
  const ConversationViewModel* GetFriendChatPanelData() const {
    return isChatPanelOpen_ && chat_ ? &*chat_ : nullptr;
  }
  void ClearFriendChatPanelData(const std::string& userId);
  void SetFriendChatPanelClose() { isChatPanelOpen_ = false; }

  // For the handlers' table, which names modules.
  void OnQueryUserInfoResp(const ws::QueryUserInfoResp& reply) { UserInfoCache::OnQueryUserInfoResp(reply); }

 private:
  void ListenToSocialClient();
  void Query(std::vector<std::string> userIds, QueryUserInfoType type);
  void RefreshFriendPanelData();
  void UpdateFriendGuildPanelData();
  void SetPage(FriendPageType page, FriendPage rows);
  FriendItemData Describe(const std::string& userId) const;
  const FriendItemModel* Find(FriendPageType page, const std::string& userId) const;
  static void RequestFollows(FollowReqType type, int offset);

  std::map<FriendPageType, FriendPage> pages_;
  std::map<std::string, JointPlan> plans_;
  std::map<std::string, int> askedAt_;  // when the player asked for a friendship
  std::set<std::string> changed_;       // friends who may be asking for help by now
  std::set<std::string> accepted_;      // by asking back, until the server has made them friends
  std::vector<int> systemFriends_;
  int maxFriendNum_ = 0, maxFriendRequestNum_ = 0;
  std::optional<ConversationViewModel> chat_;
  bool isChatPanelOpen_ = false;
};

}  // namespace game
