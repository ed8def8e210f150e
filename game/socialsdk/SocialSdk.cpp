/*
 * Prepares the social client for the signed-in user and gives access to its modules. Setup runs
 * again on a reconnect, and compares user ids to tell that from a change of user. The store is
 * opened before the modules that read from it are started.
 */
#include "game/socialsdk/SocialSdk.h"

#include "game/base/kits/TimeKit.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdkVer.h"
#include "game/socialsdk/chat/ChatCacheDb.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/store/DB.h"
#include "game/socialsdk/store/DBUpgrade.h"
#include "game/socialsdk/users/User.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/socialsdk/users/UserState.h"

namespace game {

SocialSdk::SocialSdk() : usersMgr_(std::make_unique<DefaultSocialUsersImpl>()) {}
SocialSdk::~SocialSdk() = default;

DB& SocialSdk::Db() { return Run::Get<DB>(); }
User& SocialSdk::UserMod() { return Run::Get<User>(); }
Friend& SocialSdk::FriendMod() { return Run::Get<Friend>(); }
UserState& SocialSdk::UserStateMod() { return Run::Get<UserState>(); }

void SocialSdk::Setup(std::function<int()> getAppIdFunc, std::function<std::string()> getSelfUserIdFunc,
                      std::function<void(const sdk::UserInfo&)> updateUserInfoExAction) {
  Dispose();
  SocialSdk& sdk = Get();
  // Asked before the function is moved away below.
  const std::string userId = getSelfUserIdFunc();
  sdk.getAppIdFunc = std::move(getAppIdFunc);
  sdk.getSelfUserIdFunc = std::move(getSelfUserIdFunc);
  sdk.updateUserInfoExAction = std::move(updateUserInfoExAction);
  // Looks the function up at each call, so it may be set or replaced after Setup.
  TimeKit::SetupServerTimeGetter([] { return Get().getServerTimestampFunc(); });

  const bool isAnotherUser = std::exchange(sdk.userId_, userId) != userId;
  // Deriving the key takes longer than a frame, so a reconnect keeps the store open.
  if (isAnotherUser || !Db().IsOpen())
    DBUpgrade::CheckAndUpgrade(userId, DefaultSocialDbImpl::DbUpgradeConfig());
  if (isAnotherUser) {
    Run::Get<ChatCacheDb>() = {};
    GroupDB::ClearCaches();
    // Goes through a copy, because SendEventRedDot writes to the map. Sending 0 clears the former
    // user's dots for listeners too.
    for (const auto& [key, count] : std::map(sdk.redDots_)) SendEventRedDot(key, 0);
  }
  UserMod();  // hears of avatars from now on
  // Reads the joined clan, so the right user's store must be open and the old caches gone.
  SocialController::Instance().OnInit();
  FriendMod().RefreshRedDot();
}

void SocialSdk::Dispose() { UserStateMod().Dispose(); }

std::string SocialSdk::GetHeader(const WebsocketInterface& websocket) {
  return SocialSdkVer::InsertVerInHeader(websocket.GetConnHeader());
}

void SocialSdk::SendEventRedDot(const std::string& key, int count) {
  // Stored before raising, so a listener that looks it up finds the new count.
  Get().redDots_[key] = count;
  Get().eventRedDot.Raise(key, count);
}

}  // namespace game
