// The player's stored friends, and those who have asked to be. Their names and faces are in UserDB.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Fields.h"

namespace game {

struct LocalFriend {
  std::string friendUserID;
  FIELDS(friendUserID)
  bool operator==(const LocalFriend&) const = default;
};

struct LocalFriendRequest {
  std::string fromUserID;
  int handleResult = 0;  // 0 waits, 1 accepted, -1 rejected
  FIELDS(fromUserID, handleResult)
  bool operator==(const LocalFriendRequest&) const = default;
};

struct FriendDB {
  static std::vector<LocalFriend> GetFriendList();
  static std::optional<LocalFriend> GetFriend(const std::string& userId);
  static bool IsFriend(const std::string& userId) { return GetFriend(userId).has_value(); }
  static int GetFriendListCount();
  // By a part of the id or the name, in its exact letter case.
  static std::vector<LocalFriend> SearchFriends(const std::string& keyword);
  static bool SearchMatched(const std::string& userId, const std::string& keyword);

  static std::optional<LocalFriendRequest> GetApplication(const std::string& fromUserId);
  static bool IsAsking(const std::string& userId);  // and waits for an answer
  static std::vector<LocalFriendRequest> GetApplicationList();
  // The applications that wait for an answer.
  static std::vector<LocalFriendRequest> GetActiveApplicationList();
};

}  // namespace game
