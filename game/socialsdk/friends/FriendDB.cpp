/*
 * Answers questions about the stored friends and friend applications, reading through
 * SocialSdk::Db() and changing nothing there. Single records are fetched by user id, and lists and
 * counts come from queries on the record type. A search loads the whole friend list and filters it
 * in memory, because nicknames come from UsersMgr and not from the friend record.
 */
#include "game/socialsdk/friends/FriendDB.h"

#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

std::vector<LocalFriend> FriendDB::GetFriendList() { return SocialSdk::Db().Query<LocalFriend>().All(); }

std::optional<LocalFriend> FriendDB::GetFriend(const std::string& userId) {
  return SocialSdk::Db().Get(LocalFriend{userId});
}

int FriendDB::GetFriendListCount() { return SocialSdk::Db().Query<LocalFriend>().Count(); }

std::vector<LocalFriend> FriendDB::SearchFriends(const std::string& keyword) {
  std::vector<LocalFriend> friends = GetFriendList();
  std::erase_if(friends, [&](const LocalFriend& one) { return !SearchMatched(one.friendUserID, keyword); });
  return friends;
}

bool FriendDB::SearchMatched(const std::string& userId, const std::string& keyword) {
  // An empty keyword is found in any string, so a search with it returns the whole list. The
  // nickname is looked up only when the id doesn't match.
  return userId.find(keyword) != userId.npos ||
         SocialSdk::UsersMgr().GetUserInfo(userId).nickname.find(keyword) != std::string::npos;
}

std::optional<LocalFriendRequest> FriendDB::GetApplication(const std::string& fromUserId) {
  return SocialSdk::Db().Get(LocalFriendRequest{fromUserId});
}

bool FriendDB::IsAsking(const std::string& userId) {
  const std::optional<LocalFriendRequest> request = GetApplication(userId);
  return request && request->handleResult == Constant::UnhandledApplication;
}

std::vector<LocalFriendRequest> FriendDB::GetApplicationList() {
  return SocialSdk::Db().Query<LocalFriendRequest>().All();
}

std::vector<LocalFriendRequest> FriendDB::GetActiveApplicationList() {
  return SocialSdk::Db()
      .Query<LocalFriendRequest>()
      .Where(&LocalFriendRequest::handleResult, Constant::UnhandledApplication)
      .All();
}

}  // namespace game
