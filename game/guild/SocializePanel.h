// The chats and the feed, at the side of the home screen.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/GuildModule.h"
#include "game/guild/chat/ChatField.h"
#include "game/guild/chat/FriendTabChatView.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/ui/CloseButton.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/reddot/RedPointUI.h"

namespace game {

// The clan's chat, or what the player lacks for it.
class GuildTabChatView : public TabPanelBase {
 public:
  Part<ChatPanel> chatPanel;
  Part<StateRoot> phase;
  Part<Text> emptyText;
  Part<Button> joinBtn, clanBtn, helpItemBtn;
  Part<RedPointUI> requestPoint;  // applications wait
  FIELDS(chatPanel, phase, emptyText, joinBtn, clanBtn, helpItemBtn, requestPoint)

  void OpenPanel() override;
  void ClosePanel() override;

 private:
  void RefreshData();
};

class WorldTabChatView : public TabPanelBase {
 public:
  Part<ChatPanel> chatPanel;
  Part<Text> emptyText;
  FIELDS(chatPanel, emptyText)

  void OpenPanel() override;
  void ClosePanel() override;

 private:
  void RefreshData();
};

// The count of all that is unread, on the home screen's button.
class ChatHomeBtn : public View {
 public:
  Part<RedPointUI> redPointUI;
  FIELDS(redPointUI)

  // Opens the page that has news.
  static void OnClickChatBtn();
  static Waiting Unread();
  void Awake() override;
};

class SocializePanel : public BasePanelUI {
 public:
  // Opens the home screen's panel on that page. While the page is locked, a notice says so instead.
  static void Open(SocialPanelTabType page);
  // The conversation with that player, in place of any window.
  static void ChatWith(const ws::UserInfo& user);

  std::array<Part<Toggle>, 4> tab;  // from ClanPage on
  std::array<Part<RedPointUI>, 3> dot;
  Part<RedPointUI> teamDot;  // invitations, and what is unread in the team's chat
  Part<GuildTabChatView> clan;
  Part<FriendTabChatView> friends;
  Part<SocialNotifyPanel> feed;
  Part<WorldTabChatView> world;
  Part<Object> sheet;
  Part<CloseButton> beside, closeBtn;
  Part<Button> teamHallBtn;
  FIELDS(tab, dot, teamDot, clan, friends, feed, world, sheet, beside, closeBtn, teamHallBtn)

  bool panelIsOn = false;
  void OpenGuildChatPanel(SocialPanelTabType page);
  void CloseGuildChatPanel();
  void Awake() override;

 private:
  std::array<TabPanelBase*, 4> Pages() const { return {clan.Get(), friends.Get(), feed.Get(), world.Get()}; }
  void ClosePages();
};

}  // namespace game
