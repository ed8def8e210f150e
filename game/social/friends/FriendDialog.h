// The friends window: a tab for each FriendPageType, and one for the news. Below them stands how others find
// the player, whose profile may not be open yet.
#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/FriendPanels.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

struct FriendDialogContext {
  FriendPageType Type = FriendPageType::CurrentFriend;
  bool RefreshFriendList = true;  // on opening; else the friends are asked for on closing
  bool invitesToClan = false;     // that is what the rows of friends offer
};

class FriendDialog : public UI::DialogWith<FriendDialogContext> {
 public:
  static void ShowDialog(FriendPageType page, bool refreshFriendList) {
    UI::Show<FriendDialog>({page, refreshFriendList});
  }

  std::array<Part<Toggle>, 7> tab;
  Part<GuildAvatarBox> guildAvatarBox;
  Part<RedPointUI> requestPoint, newsPoint;
  Part<Text> ownName, ownId;
  Part<Button> copyBtn;
  Part<FriendPanel> friends;
  Part<FriendGuildPanel> clan;
  Part<FriendAddPanel> strangers;
  Part<FriendRequsetPanel> requests;
  Part<FansPanel> fans, following;
  Part<SocialNotifyPanel> news;
  FIELDS(tab, guildAvatarBox, requestPoint, newsPoint, ownName, ownId, copyBtn, friends, clan, strangers,
         requests, fans, following, news)

  void ShowStart() override;
  void CloseStart() override;

 private:
  // In the order of the tabs.
  std::array<TabPanelBase*, 7> Panels() const;
  void SwitchPanelShow(size_t page);
  void RefreshTabState();
  Task<> KeepLooking(std::stop_token stop);
};

struct FriendTipsDialogContext {
  FriendPageType type = FriendPageType::CurrentFriend;
  std::function<void()> CallAction;
};

// Asks before a friendship is ended or a request refused.
class FriendTipsDialog : public UI::DialogWith<FriendTipsDialogContext> {
 public:
  static void ShowDialog(FriendPageType type, std::function<void()> onConfirm) {
    UI::Show<FriendTipsDialog>({type, std::move(onConfirm)});
  }

  Part<Text> title, descriptionText;
  Part<Button> sureBtn, cancelBtn;
  FIELDS(title, descriptionText, sureBtn, cancelBtn)

  void ShowStart() override;
};

}  // namespace game
