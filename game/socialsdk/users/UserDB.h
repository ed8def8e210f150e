// The stored users and the player's own avatars. Each write of users is announced by the dispatcher's
// onUserInfoUpdate.
#pragma once
#include <optional>
#include <vector>

#include "game/protocol/Social.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

struct UserDB {
  // Beyond that, those go that were written longest ago.
  static constexpr int kMaxRow = 2000;

  // Somebody unknown is "Player_" and their id until the server, which is asked, has answered. So is the
  // player before their own record has come.
  static LocalUser GetUserInfo(const std::string& userId, bool disableRequest = false);
  static std::vector<LocalUser> GetUserInfos(const std::vector<std::string>& userIds,
                                             bool disableRequest = false);
  static std::optional<LocalUser> GetSelfUserInfo();
  static void DoRequestNewUserInfo(const std::string& userId);

  static void WriteSelfLocalUser(const LocalUser& user);
  static LocalUser UpdateSelfLocalUser(const sdk::UserInfo& info);
  // Of the own record, if there is one, and only on this device.
  static void ModifyBpTag(int64_t bpTag);
  static void ModifyName(const std::string& nickname);
  static void ModifyAvatar(const std::string& faceURL);
  static void ModifyAvf(const std::string& avf);

  static void UpdateUserDB(const LocalUser& user) { UpdateUsersDB({user}); }
  static void UpdateUsersDB(std::vector<LocalUser> users);
  static void UserDataEviction();

  // The user whom a record of the server is about.
  static LocalUser Transfer(const sdk::UserInfo& info);
  static LocalUser Transfer(const sdk::FriendInfo& info) { return Transfer(info.frienduser()); }
  static LocalUser Transfer(const sdk::GroupMemberFullInfo& member) { return Transfer(member.userinfo()); }
  static LocalUser Transfer(const sdk::GroupRequest& request) { return Transfer(request.userinfo()); }
  static LocalUser Transfer(const sdk::CmsUser& user) { return Transfer(user.user()); }
  static LocalUser Transfer(const sdk::FriendRequest& request);

  static bool AvatarUnlock(const std::string& avatar);
  static bool IsNewAvatar(const std::string& avatar);
  static void CloseNewAvatar(const std::string& avatar);
  // Faces that aren't stored yet are marked as new.
  static void AddAvatars(const std::vector<std::string>& avatars);
  // Exactly these from now on, and none becomes new by that.
  static void UpdateLocalAvatar(const std::vector<std::string>& avatars);
  static std::vector<LocalUserAvatar> GetAllAvatars();
};

// How the client's parts and the views get at users: SocialSdk::UsersMgr().
class UsersInterface {
 public:
  virtual ~UsersInterface() = default;
  virtual std::optional<LocalUser> GetSelfUserInfo() = 0;
  virtual LocalUser GetUserInfo(const std::string& userId) = 0;
  // Lets the host keep more of a user than the client does.
  virtual void UpdateUserInfoEx(const sdk::UserInfo& info) = 0;
  virtual void Transfer(const sdk::UserInfo& from, LocalUser& to) = 0;

  // For all that UserDB::Transfer takes.
  template <class Message>
  LocalUser UpdateUserInfo(const Message& message) {
    return UpdateUserInfos(std::span(&message, 1)).front();
  }
  template <class List>
  std::vector<LocalUser> UpdateUserInfos(const List& messages) {
    std::vector<LocalUser> users;
    for (const auto& message : messages) users.push_back(UserDB::Transfer(message));
    UserDB::UpdateUsersDB(users);
    if constexpr (std::is_same_v<typename List::value_type, sdk::GroupMemberFullInfo>)
      for (const auto& member : messages) UpdateUserInfoEx(member.userinfo());
    return users;
  }
};

class DefaultSocialUsersImpl : public UsersInterface {
 public:
  std::optional<LocalUser> GetSelfUserInfo() override { return UserDB::GetSelfUserInfo(); }
  LocalUser GetUserInfo(const std::string& userId) override { return UserDB::GetUserInfo(userId); }
  void UpdateUserInfoEx(const sdk::UserInfo& info) override;
  void Transfer(const sdk::UserInfo&, LocalUser&) override {}
};

}  // namespace game
