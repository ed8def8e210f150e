// The social client's records, as the game's views want them.
#pragma once
#include <optional>

#include "game/protocol/GameFwd.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

// A row of a list of conversations.
struct ConversationViewModel {
  std::string conversationID;  // empty in one that is made only to open a chat
  int sessionType = 0;
  std::string name, faceUrl;  // of the other user, or of the group
  std::string latestMsg;
  int64_t latestMsgSendTime = 0;
  std::string userID, groupID;
  int unreadCount = 0;
  int recvMsgOpt = 0;  // any other is muted
  bool isPinned = false;
  int groupAtType = 0;  // mentioned: 1 the player, 2 everybody, 3 both
  FIELDS(conversationID, sessionType, name, faceUrl, latestMsg, latestMsgSendTime, userID, groupID,
         unreadCount, recvMsgOpt, isPinned, groupAtType)

  const std::string& DisplayName() const { return name.empty() ? conversationID : name; }
};

struct ApplicationPlayerViewModel {
  LocalUser fromUser;
  int handleResult = 0;
};

struct VMTransfer {
  // The stored user whom it is about.
  static LocalUser Transfer(const LocalGroupMember& member);
  static LocalUser Transfer(const sdk::UserInfo& info);
  static LocalUser Transfer(const ApplicationPlayerViewModel& application);
  static LocalUser Transfer(const LocalAdminGroupRequest& request);
  static ApplicationPlayerViewModel Transfer(const LocalFriendRequest& request);
  // With the level, if the game server has told it.
  static ws::UserInfo Transfer(const LocalUser& user);
};

// What the game keeps of a user besides.
struct LocalUserEx {
  std::string userID, clanID;
  int pvpRank = 0, pvpScore = 0, pvpStage = 0, buildLv = 0, buildExp = 0, hpLimit = 0;
  FIELDS(userID, clanID, pvpRank, pvpScore, pvpStage, buildLv, buildExp, hpLimit)
};

struct UserDBCache {
  static void UpdateUserInfoEx(const sdk::UserInfo& info);
  static std::optional<LocalUserEx> GetUserInfoEx(const std::string& userId);
};

struct SocialSdkViewUtils {
  // "2 h 5 min ago"
  static Phrase GetIntervalByStamp(int64_t seconds);
};

}  // namespace game
