/*
 * Subscribes once, in the constructor, and passes every message to the same five handlers in a
 * fixed order; OnInit readies the parts for another connection without subscribing again.
 */
#include "game/socialsdk/SocialController.h"

#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/User.h"

namespace game {

const LocalUser* EventUserInfoUpdate::TryGetLocalUser(std::string_view userId) const {
  const auto found = std::ranges::find(localUser, userId, &LocalUser::userID);
  return found == localUser.end() ? nullptr : &*found;
}

SocialController::SocialController() {
  socialSdkMsgDispatcher.onReceiveMsg.Add(
      [this](const sdk::GeneralMsgData& message) { OnReceiveMessage(message); });
}

void SocialController::OnInit() {
  group.clanGroupData = GroupDB::GetJoinedGroupByType(GroupType::Clan);
  // Requests still open belong to the former connection, so they are failed instead of waiting on.
  chatHandler.FailUnanswered();
  convHandler.pullingConvSet.clear();
  translate.Clear();
}

void SocialController::OnReceiveMessage(const sdk::GeneralMsgData& message) {
  group.DoHandlePushMessage(message);
  chatNotify.DoHandlePushMessage(message);
  convHandler.DoHandlePushMessage(message);
  UserMsgHandler::HandlePushMsg(message);
  SocialSdk::FriendMod().HandlePushMsg(message);
}

}  // namespace game
