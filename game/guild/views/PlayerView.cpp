#include "game/guild/views/PlayerView.h"

#include "game/guild/GuildModule.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/social/SocialViews.h"
#include "game/social/profile/VisitUserHomeDialog.h"

namespace game {

VIEW(PlayerView, View, "Social/PlayerView")
VIEW(DropDownPlayerView, View, "Social/DropDownPlayerView")

void PlayerView::Setup(const LocalUser& user) {
  user_ = user;
  head->sprite = ItemArt::GetAvatarSprite(user.faceURL);
  if (nickname) nickname->Set(user.DisplayName());
  if (state) state->Set(GuildModule::GetUserState(user.userID));
}

void PlayerView::OnClickEvent() {
  if (!user_.IsSelf() && UserNumber(user_.userID) != 0)
    VisitUserHomeDialog::ShowDialog(VMTransfer::Transfer(user_));
}

void DropDownPlayerView::OnClickEvent() {
  if (onSelected) onSelected(user_);
}

}  // namespace game
