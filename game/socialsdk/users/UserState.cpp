/*
 * Holds the last known state of each watched user in memory and tells listeners when one is set or
 * removed. The boot sync and the notifications both end in Update, which overwrites the users it
 * is given and leaves the others alone; only a delete notification takes users out.
 */
#include "game/socialsdk/users/UserState.h"

#include "engine/core/Lookup.h"
#include "game/socialsdk/WSUtils.h"

namespace game {

UserStateData UserState::GetUserStateData(const std::string& userId) const {
  return ValueOr(userStates_, userId);
}

void UserState::UpdateUserState(const std::string& userId, UserStateData state) {
  userStates_[userId] = state;
  // Raised even if the state is the same as before. It is stored first, so a listener that asks
  // gets the new one.
  listener.onUserStateChanged.Raise(userId, state);
}

void UserState::RemoveUserState(const std::string& userId) {
  // Listeners get a default state, whose type is Unknown, and only if there was something to
  // remove.
  if (userStates_.erase(userId)) listener.onUserStateChanged.Raise(userId, {});
}

void UserState::OnBootSync(const sdk::SyncUserStatusResp& sync) { Update(sync.userwatchlist()); }

void UserState::OnUserStatusNotification(const sdk::TipsComm& tips) {
  // Deferred, so that the detail is read only for the three types handled below.
  const auto read = [&] { return WSUtils::Read<sdk::UserWatchlistTips>(tips.detail()); };
  if (tips.tipstype() == sdk::UserOnlineStatusNotification ||
      tips.tipstype() == sdk::UserWatchlistAddNotification) {
    Update(read().userwatchlist());
  } else if (tips.tipstype() == sdk::UserWatchlistDelNotification) {
    // Kept in a local because the loop runs over a list inside it.
    const sdk::UserWatchlistTips gone = read();
    for (const sdk::UserWatchInfo& user : gone.userwatchlist()) RemoveUserState(user.userid());
  }
}

void UserState::Update(const Repeated<sdk::UserWatchInfo>& watched) {
  for (const sdk::UserWatchInfo& user : watched)
    UpdateUserState(user.userid(),
                    {UserStateType(user.onlinestatus()), user.lastonlinets(), user.substatus()});
}

}  // namespace game
