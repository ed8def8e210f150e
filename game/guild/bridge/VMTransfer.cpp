/*
 * Turns records of the social client into what the game's views and protocol use, and keeps the
 * game's extra facts on users. A conversion to a user takes just the id from the record and reads
 * the rest from the user store. In the other direction the stored user is completed with what the
 * friends' data knows.
 */
#include "game/guild/bridge/VMTransfer.h"

#include "engine/core/Numbers.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {
namespace {

LocalUser Stored(const std::string& userId) { return SocialSdk::UsersMgr().GetUserInfo(userId); }

}  // namespace

LocalUser VMTransfer::Transfer(const LocalGroupMember& member) { return Stored(member.userID); }
LocalUser VMTransfer::Transfer(const sdk::UserInfo& info) { return Stored(info.userid()); }
LocalUser VMTransfer::Transfer(const LocalAdminGroupRequest& request) { return Stored(request.userID); }

LocalUser VMTransfer::Transfer(const ApplicationPlayerViewModel& application) {
  return Stored(application.fromUser.userID);
}

ApplicationPlayerViewModel VMTransfer::Transfer(const LocalFriendRequest& request) {
  return {Stored(request.fromUserID), request.handleResult};
}

ws::UserInfo VMTransfer::Transfer(const LocalUser& user) {
  ws::UserInfo info;
  info.set_userid(user.userID);
  info.set_nickname(user.nickname);
  // A faceURL that doesn't parse as an int leaves the field unset.
  if (const auto face = ParseNumber<int>(user.faceURL)) info.set_faceurl(*face);
  if (const ws::UserInfo* known = GameManager::FriendsDataManager().KnownUserInfo(user.userID)) {
    info.set_level(known->level());
    info.set_ex(known->ex());
  }
  return info;
}

void UserDBCache::UpdateUserInfoEx(const sdk::UserInfo& info) {
  SocialSdk::Db().InsertOrReplace(Transfer::Adapt<LocalUserEx>(info));
}

std::optional<LocalUserEx> UserDBCache::GetUserInfoEx(const std::string& userId) {
  // The player's own clan comes from ClanHandler, so a stored row can't contradict it. The ranks
  // and levels stay 0 in that case.
  if (!SocialHelper::IsSelf(userId)) return SocialSdk::Db().Get(LocalUserEx{userId});
  return LocalUserEx{userId, ClanHandler::GetLocalClan().value_or(LocalGroup()).groupID};
}

Phrase SocialSdkViewUtils::GetIntervalByStamp(int64_t seconds) {
  using Keys = LocalizationConst;
  // 93,900 s give 1 day, 2 hours and 5 minutes, shown as day and hour: at most two units appear.
  // Under 60 s, and for a negative age from clocks that differ, no test passes and it reads "just
  // now".
  const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (days > 0)
    return hours > 0 ? LanguageHelper::Format(Keys::key_day_hour_ago, days, hours)
                     : LanguageHelper::Format(Keys::key_day_ago, days);
  if (hours > 0)
    return minutes > 0 ? LanguageHelper::Format(Keys::key_hour_min_ago, hours, minutes)
                       : LanguageHelper::Format(Keys::key_hour_ago, hours);
  return minutes > 0 ? LanguageHelper::Format(Keys::key_min_ago, minutes)
                     : LanguageHelper::Text(Keys::key_just_now);
}

}  // namespace game
