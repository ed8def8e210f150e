// What the game server has told of players during this sign-in: levels, likes, intimacy. The social server
// knows only names and faces.
#pragma once
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/social/friends/FriendItem.h"

namespace game {

enum class QueryUserInfoType { userInfo = 1, friendInfo, groupInfo, baseInfo, all };

class UserInfoCache {
 public:
  // Sent once the home scene is loaded.
  void QueryUserInfosForType(std::vector<std::string> userIds, QueryUserInfoType type);
  void OnQueryUserInfoResp(const ws::QueryUserInfoResp& reply);
  // Called once, after the next reply that has more than names and levels: about that player, or about any.
  void AddUserInfoTrigger(std::function<void()> onTold, std::string about = {}) {
    waiters_.emplace_back(std::move(onTold), std::move(about));
  }
  // After each reply that has only those.
  Signal<> RecommendPlayerTriger;

  // --- Empty or 0 for somebody unknown ---
  const ws::UserInfoEx& GetUserInfoEx(const std::string& userId) const;
  const ws::UserInfo* KnownUserInfo(const std::string& userId) const;
  std::optional<std::string> GetNameByFriendId(const std::string& userId) const;
  int GetDecorationScoresByFriendId(const std::string& userId) const {
    return GetUserInfoEx(userId).decorationscores();
  }
  int GetIntimacyByFriendId(const std::string& userId) const { return GetUserInfoEx(userId).intimacycount(); }
  ExData GetExDataByFriendId(const std::string& userId) const {
    return GetUserExData(GetUserInfoEx(userId).userinfo());
  }
  static ExData GetUserExData(const ws::UserInfo& user);

  // --- The player ---
  static ws::UserInfo MyInfo();
  int LikeCount() const;

  std::map<std::string, ws::UserInfoEx> UserInfoDic;

 protected:
  // After each reply of the first kind.
  Signal<> onCounters_;

 private:
  std::vector<std::pair<std::function<void()>, std::string>> waiters_;  // with whom they wait to hear about
  StopScope life_;
};

}  // namespace game
