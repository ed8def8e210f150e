// The rows of the friends window.
#pragma once
#include <optional>

#include "engine/ui/Topic.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/social/friends/Intimacy.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

enum class FriendPageType {
  Default = -1,
  CurrentFriend,
  GuildFriend,
  AddFriend,
  FriendRequest,
  Fans,
  Following,
  FriendSearch = 10
};

enum class FriendSort { Intimacy, NeedHelp };

struct FriendItemData {
  std::string FriendID;
  int FaceURL = 0;
  std::string Nickname;
  int Level = 0;
  bool SendLimitGift = false;  // they have had today's gift
  bool IsOrderHelp = false;    // they ask for help
  int IntimacyCount = 0;

  static FriendItemData Of(const ws::UserInfo& user) {
    return {user.userid(), user.faceurl(), user.nickname(), user.level()};
  }
  ws::UserInfo ToUserInfo() const {
    return ws::UserInfo({.userid = FriendID, .nickname = Nickname, .faceurl = FaceURL, .level = Level});
  }
};

// A request for friendship: of somebody else, or of the player. A note is only a text, whose key is the
// Nickname.
enum class FriendRequestState { Received, Sent, Note };

struct FriendItemModel {
  FriendPageType PageType = FriendPageType::Default;
  FriendItemData ItemData;
  FriendRequestState State = FriendRequestState::Received;
  std::optional<LocalGroupInvite> invite = {};  // to a clan or team: that is what they ask, not friendship
};
inline engine::Topic TopicOf(const FriendItemModel& row) {
  return {row.ItemData.FriendID, row.invite ? row.invite->groupID : ""};
}
using FriendPage = std::vector<FriendItemModel>;

// A page has changed. Published on the event bus.
struct EventFriendRefrsh {
  FriendPageType type;
  FriendPage NewFriendItems = {};  // when the change is only that these were added
};

// What a profile carries as JSON in its `ex`.
struct ExData {
  int64_t goldenName = 0;  // until when the name is golden
  bool sells = false;      // there are goods at their stall
  bool hunts = false;      // raccoons are on their island
  bool guards = false;     // they play, and let no stranger's raccoon come
  FIELDS(goldenName, sells, hunts, guards)
};

}  // namespace game
