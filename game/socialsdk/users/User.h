// Asks for users, and changes the player's own name and face. Reached as SocialSdk::UserMod().
#pragma once
#include "game/socialsdk/SocialSdk.h"

namespace game {

struct UserListener {
  Signal<const sdk::UserInfo&> onUserInfoQuery;
  Signal<const std::vector<sdk::CmsUser>&> onUserRecommend;
};

class User {
 public:
  User();

  UserListener listener;
  UserAvatarConfig avatarConfig;

  void QueryUserInfo(const std::string& userId);
  void QueryUserInfoList(const std::vector<std::string>& userIds);
  // The dispatcher's onUserInfoUpdate then tells what holds: after a refusal, the old name or face.
  void ModifyUserName(const std::string& nickname);
  void ModifyUserAvatar(const std::string& avatar);
  void CloseNewAvatar(const std::string& avatar);
  void RefreshAvatarRedDot();

 private:
  friend struct UserMsgHandler;
  void OnUserBootSync(const sdk::SyncUserInfoResp& sync);
  void OnUserInfoQuery(const sdk::UserInfoQueryResp& reply);
  void OnReceiveUserInfos(const sdk::GetUsersResp& reply);
  void OnReceiveUserInfoList(const sdk::UserInfoListQueryResp& reply);
  void OnUserUpdate(const sdk::UserInfoUpdateResp& reply);
  void OnAvatarAdd(const sdk::AvatarAddSync& added);
  void OnUserRecommend(const sdk::GetUsersResp& reply);

  Subscription configUpdates_;
};

struct UserMsgHandler {
  static void HandlePushMsg(const sdk::GeneralMsgData& push);
};

}  // namespace game
