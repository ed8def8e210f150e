#include "game/guild/views/PlayerView.h"

#include "game/guild/GuildModule.h"
#include "game/socialsdk/users/UserState.h"

namespace game {

VIEW(PlayerView, View)
VIEW(DropDownPlayerView, View)

void PlayerView::Setup(const LocalUser& user) {
  user_ = user;
  head->Setup(user);
  if (nickname) nickname->Setup(user);
  if (!state) return;
  // The server tells only of friends and of the own clan. All others are told apart by the number.
  const bool isKnown = user.IsSelf() || SocialSdk::UserStateMod().GetUserStateData(user.userID).stateType !=
                                            UserStateType::Unknown;
  state->Set(isKnown ? GuildModule::GetUserState(user.userID) : Phrase("ID: " + user.userID));
}

void PlayerView::OnClickEvent() { head->OnClickAvatarBoxEvent(); }

void DropDownPlayerView::OnClickEvent() {
  if (onSelected) onSelected(user_);
}

}  // namespace game
