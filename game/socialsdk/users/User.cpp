/*
 * Sends the client's requests about users and takes in what the server pushes back. The request
 * methods return nothing: an answer comes later as a push, which UserMsgHandler sorts by its event
 * name and hands to a private method of User or to UserState. Records of other users go through
 * UsersMgr into the store, the player's own through StoreSelf, and either way the dispatcher
 * announces them. Query replies and recommendations are also raised on the listener, after they
 * have been stored.
 */
#include "game/socialsdk/users/User.h"

#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/socialsdk/users/UserState.h"

namespace game {
namespace {

// UpdateSelfLocalUser writes without telling anybody, unlike UpdateUsersDB, so the announcement
// has to be made here, as a list of one.
void StoreSelf(const sdk::UserInfo& info) {
  SocialController::Instance().socialSdkMsgDispatcher.PublishUserInfoUpdate(
      {{UserDB::UpdateSelfLocalUser(info)}});
}

}  // namespace

User::User() {
  for (const int number :
       {5080130, 5010130, 5020130, 5030130, 5110130, 5130130, 5150130, 5160130, 5170130, 5180130, 5190130})
    avatarConfig.avatar.push_back(fmt::format("local://{}", number));
  // The callback captures this, so it is tied to the address of this very object.
  configUpdates_ = SocialSdk::Get().onAvatarConfigUpdate.Subscribe(
      [this](const UserAvatarConfig& config) { avatarConfig = config; });
}

void User::QueryUserInfo(const std::string& userId) {
  WSUtils::SendEvent("user.info.query", sdk::UserInfoQueryReq({.userid = userId}));
}

void User::QueryUserInfoList(const std::vector<std::string>& userIds) {
  sdk::UserInfoListQueryReq request;
  request.mutable_userids()->Add(userIds.begin(), userIds.end());
  WSUtils::SendEvent("user.info.list", request);
}

// Nothing changes locally yet. The stored name follows when "user.nickname.change" comes back and
// OnUserUpdate writes the record.
void User::ModifyUserName(const std::string& nickname) {
  WSUtils::SendEvent("user.nickname.change", sdk::NicknameChangeReq({.nickname = nickname}));
}

void User::ModifyUserAvatar(const std::string& avatar) {
  const std::optional<LocalUser> self = UserDB::GetSelfUserInfo();
  // The face that the player already has isn't asked for again. While there is no own record,
  // there is nothing to compare with and the request goes out.
  if (avatar.empty() || (self && self->faceURL == avatar)) return;
  WSUtils::SendEvent("user.avatar.change", sdk::AvatarChangeReq({.avatarid = avatar}));
}

void User::CloseNewAvatar(const std::string& avatar) {
  // The check matters because UserDB::CloseNewAvatar inserts a row where there is none, and a row
  // is what makes an avatar count as unlocked. The red dot isn't recomputed here; that takes a
  // call of RefreshAvatarRedDot.
  if (UserDB::IsNewAvatar(avatar)) UserDB::CloseNewAvatar(avatar);
}

// Sends false as well, once no stored avatar is new, and so also puts the dot out.
void User::RefreshAvatarRedDot() {
  SocialSdk::SendEventRedDot(SocialSdk::RedDotKey_AvatarUnlock,
                             std::ranges::any_of(UserDB::GetAllAvatars(), &LocalUserAvatar::isNew));
}

void User::OnUserBootSync(const sdk::SyncUserInfoResp& sync) {
  // The avatars come before the own record, whose announcement may make somebody look at them.
  UserDB::UpdateLocalAvatar({sync.avatarlist().begin(), sync.avatarlist().end()});
  StoreSelf(sync.userinfo());
}

void User::OnUserInfoQuery(const sdk::UserInfoQueryResp& reply) {
  if (!reply.has_userinfo()) return;
  const sdk::UserInfo& info = reply.userinfo();
  SocialSdk::UsersMgr().UpdateUserInfo(info);
  // UpdateUserInfo passes only group members on to UpdateUserInfoEx, so for a plain user it must
  // be called separately.
  SocialSdk::UsersMgr().UpdateUserInfoEx(info);
  if (info.has_groupinfo()) GroupDB::SaveGroupInfoCache(info.groupinfo());
  if (info.has_opuser()) GroupDB::SaveGroupMemberInfoCache(GroupConvert::ServerDataToLocal(info.opuser()));
  // Raised last, so that a listener who turns to the store finds the user and the group data of
  // this reply.
  listener.onUserInfoQuery.Raise(info);
}

void User::OnReceiveUserInfos(const sdk::GetUsersResp& reply) {
  SocialSdk::UsersMgr().UpdateUserInfos(reply.userlist());
}

void User::OnReceiveUserInfoList(const sdk::UserInfoListQueryResp& reply) {
  SocialSdk::UsersMgr().UpdateUserInfos(reply.userinfos());
}

void User::OnUserUpdate(const sdk::UserInfoUpdateResp& reply) {
  if (!reply.has_userinfo()) return LogError("OnUserUpdate: UserInfo is null");
  // The record goes into the player's own table, whichever of the three events brought it.
  StoreSelf(reply.userinfo());
}

void User::OnAvatarAdd(const sdk::AvatarAddSync& added) {
  UserDB::AddAvatars({added.avatarlist().begin(), added.avatarlist().end()});
  // Must follow AddAvatars, since the dot is worked out from the stored rows.
  RefreshAvatarRedDot();
}

void User::OnUserRecommend(const sdk::GetUsersResp& reply) {
  if (reply.userlist().empty()) return;
  OnReceiveUserInfos(reply);
  listener.onUserRecommend.Raise({reply.userlist().begin(), reply.userlist().end()});
}

// The private methods can be named here because User makes this struct a friend. Several events
// bear the name of the request they answer, such as "user.info.list". An event that isn't in the
// list is ignored.
void UserMsgHandler::HandlePushMsg(const sdk::GeneralMsgData& push) {
  const std::string &event = push.event(), &data = push.data();
  User& user = SocialSdk::UserMod();
  UserState& states = SocialSdk::UserStateMod();
  if (event == "user.update.base" || event == "user.nickname.change" || event == "user.avatar.change")
    return WSUtils::Hand(data, user, &User::OnUserUpdate);
  if (event == "topic.user.sync") return WSUtils::Hand(data, user, &User::OnUserBootSync);
  if (event == "user.info") return WSUtils::Hand(data, user, &User::OnReceiveUserInfos);
  if (event == "user.info.list") return WSUtils::Hand(data, user, &User::OnReceiveUserInfoList);
  if (event == "user.info.query") return WSUtils::Hand(data, user, &User::OnUserInfoQuery);
  if (event == "user.recommend") return WSUtils::Hand(data, user, &User::OnUserRecommend);
  if (event == "game.avatar.add") return WSUtils::Hand(data, user, &User::OnAvatarAdd);
  if (event == "user.status.boot.sync") return WSUtils::Hand(data, states, &UserState::OnBootSync);
  if (event == "user.status.notification")
    return WSUtils::Hand(data, states, &UserState::OnUserStatusNotification);
}

}  // namespace game
