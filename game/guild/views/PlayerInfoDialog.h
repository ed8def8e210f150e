// A player's card: who they are, their clan, and what the viewer can do with them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/guild/views/PlayerView.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct PlayerInfoContext {
  // Whose card it is. If it is empty, the dialog closes as it starts.
  std::string UserID;
};

class PlayerInfoDialog : public UI::DialogWith<PlayerInfoContext> {
 public:
  static void ShowDialog(std::string userId) { UI::Show<PlayerInfoDialog>({std::move(userId)}); }

  Part<StateRoot> relation;
  Part<PlayerView> playerView;
  Part<Text> userName, roleName;
  Part<GuildAvatarBox> clanIcon;
  Part<Object> noClan;
  Part<AnimatedButton> befriendBtn;
  Part<Button> idBtn, clanName, chatBtn, deleteBtn, visitBtn, renameBtn, avatarBtn;
  FIELDS(relation, playerView, userName, roleName, clanIcon, noClan, idBtn, clanName, befriendBtn, chatBtn,
         deleteBtn, visitBtn, renameBtn, avatarBtn)

  void ShowStart() override;

 private:
  // Reads the record again by the id in the context, and can be repeated at will, as it binds no
  // handlers.
  void UpdateInfoContext();
  // Needs user_ to be up to date, so UpdateInfoContext calls it last.
  void ShowClan();

  // A copy of the record as of the last UpdateInfoContext, which the buttons' handlers share.
  LocalUser user_;
};

}  // namespace game
