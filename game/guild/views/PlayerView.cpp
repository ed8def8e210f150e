#include "game/guild/views/PlayerView.h"

#include "game/guild/GuildModule.h"

namespace game {

VIEW(PlayerView, View, "Social/PlayerView")
VIEW(DropDownPlayerView, View, "Social/DropDownPlayerView")

void PlayerView::Setup(const LocalUser& user) {
  user_ = user;
  head->Setup(user);
  if (nickname) nickname->Setup(user);
  if (state) state->Set(GuildModule::GetUserState(user.userID));
}

void PlayerView::OnClickEvent() { head->OnClickAvatarBoxEvent(); }

void DropDownPlayerView::OnClickEvent() {
  if (onSelected) onSelected(user_);
}

}  // namespace game
