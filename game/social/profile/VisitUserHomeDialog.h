// Another player's page, and all that the player can do about them.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/scene/bubbles/BubbleBase.h"
#include "game/social/profile/ProfileCard.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

class VisitUserHomeDialog : public UI::DialogWith<ws::UserInfo> {
 public:
  // A system friend has no page: from home, the player visits them instead. The player's own id opens their
  // own page.
  static void ShowDialog(const ws::UserInfo& user);

  Part<ProfileCard> card;
  Part<Object> loadingPanel;
  Part<BubbleBase> moreList;  // the ways to part
  Part<AnimatedButton> befriendBtn;
  Part<Button> inviteBtn;  // in place of the clan that a friend doesn't have
  Part<Button> visitBtn, chatBtn, deleteBtn, followBtn, unFollowBtn, moreBtn, intimacyBtn;
  Part<Image> intimacyIcon;
  FIELDS(card, loadingPanel, moreList, visitBtn, chatBtn, befriendBtn, deleteBtn, followBtn, unFollowBtn,
         moreBtn, intimacyBtn, inviteBtn, intimacyIcon)

  void ShowStart() override;

 private:
  void BindButtons();
  void ShowButtons();
  void ShowPlayer(const ws::VisitUserSelfInfoResp& page);
  void ShowClan(const sdk::UserInfo& user);

  std::string clanId_;
};

}  // namespace game
