// The developers' window for clans, friends and chats.
#include "game/guild/page/ExampleController.h"

#include "game/guild/GuildModule.h"

namespace game {

// Keeps one page of the social window open at a time. A tab leads to SelectPage, which closes the
// three pages before it opens the chosen one. The clan page does the same with its two halls, and
// chooses again when the player's clans change.
VIEW(HomeTabSocialClanView, View)
VIEW(HomeTabPageSocial, UI::Dialog)

void HomeTabSocialClanView::OpenPanel() {
  TabPanelBase::OpenPanel();
  subscriptions_ +=
      GuildModule::Group().listener.onJoinedGroupsChange.Subscribe([this](const LocalGroup& group) {
        if (group.groupType == GroupType::Clan) UpdateView();
      });
  UpdateView();
}

void HomeTabSocialClanView::ClosePanel() {
  TabPanelBase::ClosePanel();
  clanHallWithin->ClosePanel();
  clanHallOutside->ClosePanel();
}

void HomeTabSocialClanView::UpdateView() {
  // Both are closed first, so the hall that is already open starts afresh instead of being opened
  // twice.
  clanHallWithin->ClosePanel();
  clanHallOutside->ClosePanel();
  GuildModule::IsInClan() ? clanHallWithin->OpenPanel() : clanHallOutside->OpenPanel();
}

void HomeTabPageSocial::ShowStart() {
  chatView->showChatAction.Add([](const ConversationViewModel& chat) {
    ChatDialog::ShowDialog(chat.DisplayName(), chat.userID, chat.groupID, chat.sessionType);
  });
  tabButtonHub->Setup(
      {{"clan_title", "shield"}, {"chat_tab_friends", "friends"}, {"home_chat", "chat"}}, [this](int tab) {
        // The pages stand in the order of the tabs above; the index joins them.
        const std::array<TabPanelBase*, 3> pages = {clanView.Get(), friendView.Get(), chatView.Get()};
        SelectPage(pages[size_t(tab)]);
      });
  // None comes first in the enum, so tabs are one lower: ChatPanel is 3 and opens tab 2. None
  // selects no tab.
  if (dialogContext.TabType != SocialTabType::None) tabButtonHub->OnTabCLick(int(dialogContext.TabType) - 1);
}

// With nullptr it just closes the pages, as CloseStart needs.
void HomeTabPageSocial::SelectPage(TabPanelBase* page) {
  for (TabPanelBase* each : std::initializer_list<TabPanelBase*>{clanView, friendView, chatView})
    each->ClosePanel();
  if (page) page->OpenPanel();
}

}  // namespace game
