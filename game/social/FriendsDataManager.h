// Friends, followers, recommended players and what is known of other players.
#pragma once
#include <vector>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class FriendsDataManager : public BaseModule {
 public:
  FriendsDataManager() : BaseModule(ModuleType::Farm) {}

  void OnQueryUserInfoResp(const ws::QueryUserInfoResp& message) {}
  void OnGetFriendRecommendResp(const ws::PushRecommendFriend& message) {}
  void SendFriendGift(const ws::Resp& resp) {}
  void GetFollowInfo(const ws::GetFollowInfoResp& message) {}
  void SetFriendConfig(std::vector<int> systemUserIds, int maxFriendNum, int maxFriendRequestNum) {}
  bool CheckSystemFriend(int userId) const { return false; }
  const ws::UserInfo* KnownUserInfo(const std::string& userId) const { return nullptr; }  // of UserInfoDic
  void RefreshModuleData() {}
  bool redPoint = false;  // something new waits there
};

}  // namespace game
