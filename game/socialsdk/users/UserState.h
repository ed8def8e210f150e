// Who of the player's friends and clan is online. Reached as SocialSdk::UserStateMod().
#pragma once
#include "game/socialsdk/SocialSdk.h"

namespace game {

// UserState::Update casts the server's onlinestatus straight to this, so 0 must stay OffLine and 1
// OnLine. Unknown is also what listeners get for a user who was removed.
enum class UserStateType { Unknown = -1, OffLine, OnLine };

struct UserStateData {
  UserStateType stateType = UserStateType::Unknown;
  int64_t lastOnline = 0;  // the server's seconds
  int subStatus = 0;
};

struct UserStateListener {
  Signal<const std::string& /*userId*/, const UserStateData&> onUserStateChanged;
};

class UserState {
 public:
  UserStateListener listener;

  UserStateData GetUserStateData(const std::string& userId) const;
  void UpdateUserState(const std::string& userId, UserStateData state);
  void RemoveUserState(const std::string& userId);
  // Raises nothing, so listeners keep showing the old states until they ask again.
  void Dispose() { userStates_.clear(); }

  void OnBootSync(const sdk::SyncUserStatusResp& sync);
  void OnUserStatusNotification(const sdk::TipsComm& tips);

 private:
  void Update(const Repeated<sdk::UserWatchInfo>& watched);

  // By user id. It isn't written to the database, so each start depends on the boot sync.
  std::map<std::string, UserStateData> userStates_;
};

}  // namespace game
