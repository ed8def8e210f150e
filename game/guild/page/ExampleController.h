// The social page: clan, friends and chats in one window, with windows of its own. Only developers open it,
// by ExampleController::OnConnected; players have SocializePanel and CommunityHomeDialog.
#pragma once
#include "game/guild/page/ClanHall.h"
#include "game/guild/page/ConversationPanel.h"
#include "game/guild/page/FriendsPanel.h"
#include "game/guild/page/TabButtonPanel.h"
#include "game/ui/Dialog.h"

namespace game {

enum class SocialTabType { None, ClanPage, FriendsPage, ChatPanel };

// The hall of the own clan, or the way into one.
class HomeTabSocialClanView : public TabPanelBase {
 public:
  Part<ClanHallWithinV2> clanHallWithin;
  Part<ClanHallOutside> clanHallOutside;
  FIELDS(clanHallWithin, clanHallOutside)

  void OpenPanel() override;
  void ClosePanel() override;

 private:
  void UpdateView();
};

struct HomeTabPageSocialCtx {
  SocialTabType TabType = SocialTabType::None;  // the clan's
};

class HomeTabPageSocial : public UI::DialogWith<HomeTabPageSocialCtx> {
 public:
  Part<TabButtonPanel> tabButtonHub;
  Part<HomeTabSocialClanView> clanView;
  Part<FriendsPanel> friendView;
  Part<ConversationPanel> chatView;
  FIELDS(tabButtonHub, clanView, friendView, chatView)

  void ShowStart() override;
  void CloseStart() override { SelectPage(nullptr); }

 private:
  void SelectPage(TabPanelBase* page);
};

struct ExampleController {
  // Once the social server is connected.
  static void OnConnected() { UI::Show<HomeTabPageSocial>({SocialTabType::ClanPage}); }
};

}  // namespace game
