/*
 * Runs the chat panel at the side of the home screen, with its clan, friends, feed and world
 * pages, and the button that opens it. Open clears the dialogs and passes the page to
 * OpenGuildChatPanel, which chooses a tab; the tab's callback then opens the page, or closes it
 * when the tab goes off. The clan and world pages listen for group changes while open, and
 * RefreshData works out from the unlock level and the stored group whether to enter the chat or
 * show a hint. Closing goes through CloseGuildChatPanel, where panelIsOn flips at once but the
 * pages close only after the fade.
 */
#include "game/guild/SocializePanel.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/View.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/clan/HelpItemDialog.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/rules/ChatConst.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(GuildTabChatView, View)
VIEW(WorldTabChatView, View)
VIEW(ChatHomeBtn, View)
VIEW(SocializePanel, View)

// --- The clan's page ---

void GuildTabChatView::OpenPanel() {
  TabPanelBase::OpenPanel();
  subscriptions_ +=
      GuildModule::Group().listener.onJoinedGroupsChange.Subscribe([this](const LocalGroup& group) {
        // A change to a team has no bearing on the clan, so it causes no refresh here.
        if (group.groupType != GroupType::Team) RefreshData();
      });
  for (Button* button : {joinBtn.Get(), clanBtn.Get()})
    subscriptions_ += button->onClick.Subscribe([] {
      Run::Get<TheUI>().CloseAllUI();
      CommunityHomeDialog::ShowDialog();
    });
  // Shared by the sync event and the direct call below, so the button has the right shade before
  // the first sync arrives.
  const auto showAllowance = [this] { helpItemBtn->grey = !GameManager::GuildModule().MayAskForHelp(); };
  subscriptions_ += GameManager::GuildModule().HelpInfoSyncAction.Subscribe(showAllowance);
  subscriptions_ += helpItemBtn->onClick.Subscribe([] { UI::Show<HelpItemDialog>(); });
  showAllowance();
  requestPoint->Follow(
      [] { return Waiting{.toCollect = GameManager::GuildModule().GetGuildApplicationRedPoint()}; });
  RefreshData();
}

void GuildTabChatView::ClosePanel() {
  TabPanelBase::ClosePanel();
  chatPanel->Leave();
}

void GuildTabChatView::RefreshData() {
  const UnlockControlModule& gates = GameManager::UnlockControlModule();
  const bool isOpen = gates.IfModuleUnlocked(UnlockModuleType::LaborUnion);
  // A locked module counts as no clan, even if one is stored. That leaves three states: a clan
  // gives Member, an unlocked module without one Alone, the rest Locked.
  const auto clan = isOpen ? ClanHandler::GetLocalClan() : std::nullopt;
  phase->SetCurrentState(clan ? "Member" : isOpen ? "Alone" : "Locked");
  emptyText->Set(isOpen ? LanguageHelper::Text("guild_chat_empty_tip")
                        : LanguageHelper::Format("guild_chat_lock_tip",
                                                 gates.UnlockLevel(UnlockModuleType::LaborUnion)));
  // RefreshData also runs on group changes while the page is open, so losing the clan has to leave
  // its chat too.
  if (clan)
    chatPanel->Enter({clan->groupName, clan->groupID, ChatConst::ClanChatType, clan->faceURL});
  else
    chatPanel->Leave();
}

// --- The world's ---

void WorldTabChatView::OpenPanel() {
  TabPanelBase::OpenPanel();
  subscriptions_ +=
      GuildModule::Group().listener.onJoinedGroupAdded.Subscribe([this](const LocalGroup& group) {
        // The channel may be stored only after the page has opened; its arrival then replaces the
        // hint with the chat.
        if (group.groupType == GroupType::WorldChannel) RefreshData();
      });
  RefreshData();
}

void WorldTabChatView::RefreshData() {
  const UnlockControlModule& gates = GameManager::UnlockControlModule();
  const bool isOpen = gates.IfModuleUnlocked(UnlockModuleType::WorldChat);
  const auto channel = isOpen ? ClanHandler::GetLocalWorldGroup() : std::nullopt;
  emptyText->object->SetActive(!channel);
  emptyText->Set(
      isOpen ? LanguageHelper::Text("world_chat_empty_tip")
             : LanguageHelper::Format("world_chat_lock_tip", gates.UnlockLevel(UnlockModuleType::WorldChat)));
  if (channel)
    chatPanel->Enter(
        {LanguageHelper::Text("world_chat_title"), channel->groupID, ChatConst::WorldChannelChatType});
}

void WorldTabChatView::ClosePanel() {
  TabPanelBase::ClosePanel();
  chatPanel->Leave();
}

// --- The button ---

void ChatHomeBtn::OnClickChatBtn() {
  GuildModule& module = GameManager::GuildModule();
  const SocialPanelTabType page = module.GetShowChatPanelType();
  module.IsInitShowChat = page == SocialPanelTabType::WorldChat;
  SocializePanel::Open(page);
  // Comes after Open, which closes the dialogs: an invitation shown before it would be closed
  // again.
  GameManager::UIModule().ShowModuleDialogOrCache({"Invitation", TeamInviteHandler::TryShowNotification});
}

void ChatHomeBtn::Awake() { redPointUI->Follow(Unread); }
Waiting ChatHomeBtn::Unread() { return {.toKnow = GameManager::GuildModule().GetAllUnreadRedPointCount()}; }

// --- The panel ---

void SocializePanel::Open(SocialPanelTabType page) {
  GameManager::UIModule().CloseAllDialogs();  // they lie over it
  // Without a SocializePanel in the UI the request is dropped, though the dialogs are already
  // closed.
  if (auto* panel = Run::Get<TheUI>().GetPanel<SocializePanel>()) panel->OpenGuildChatPanel(page);
}

void SocializePanel::ChatWith(const ws::UserInfo& user) {
  // The conversation is stored before Open, so that it is in place by the time the friends page
  // opens.
  GameManager::FriendsDataManager().SetFriendChatPanelDta({.sessionType = ChatConst::SingleChatType,
                                                           .name = user.nickname(),
                                                           .faceUrl = std::to_string(user.faceurl()),
                                                           .userID = user.userid()});
  Open(SocialPanelTabType::FriendsPage);
}

void SocializePanel::Awake() {
  // Takes a pointer to a counter's field, not its value: the badge reads the current count
  // whenever it asks.
  const auto follow = [](RedPointUI& badge, int ChatRedPointInfo::*count) {
    badge.Follow([count] { return Waiting{.toCollect = GameManager::GuildModule().Unread().*count}; });
  };
  follow(*dot[0], &ChatRedPointInfo::GuildCount);
  follow(*dot[1], &ChatRedPointInfo::FriendCount);
  follow(*dot[2], &ChatRedPointInfo::SocialCount);
  follow(*teamDot, &ChatRedPointInfo::TeamCount);
  teamHallBtn->onClick.Add([] {
    // Only a team member without a pending invitation gets the preview. With an invitation
    // waiting, even a member is sent to the hall.
    if (TeamHandler::IsInTeam() && !TeamInviteHandler::Newest())
      UI::Show<TeamPreviewDialog>();
    else
      UI::Show<TeamHallDialog>();
  });
  for (Button* button : {beside.Get(), closeBtn.Get()})
    button->onClick.Add([this] { CloseGuildChatPanel(); });
  // Tabs and Pages() must keep the same order, since index i joins them: 0 clan, 1 friends, 2
  // feed, 3 world.
  for (size_t i = 0; i < tab.size(); ++i)
    tab[i]->onChanged.Add(
        [this, i](bool isOn) { isOn ? Pages()[i]->OpenPanel() : Pages()[i]->ClosePanel(); });
}

void SocializePanel::OpenGuildChatPanel(SocialPanelTabType page) {
  if (!CheckPanelShow() || page == SocialPanelTabType::None) return;
  Group* group = sheet->GetOrAdd<Group>();
  // A closing fade may still be running, and its end would hide the panel just reopened. Since it
  // can stop halfway, alpha and touches are restored by hand.
  Tween::KillAll(group);
  group->alpha = 1;
  group->takesTouches = true;
  object->SetActive(true);
  // Only a closed panel goes through this block; a call on an open one merely changes the page,
  // without registering for back or taking the touches twice.
  if (!std::exchange(panelIsOn, true)) {
    // If the fade was cut short, its closing of the pages never ran, so it is made up for here.
    ClosePages();
    Run::Get<OpenThings>().Add(*object, {.onBack = [this] { CloseGuildChatPanel(); }});
    // This and the edit mode's handle are held in subscriptions_ until CloseGuildChatPanel ends
    // them.
    subscriptions_ += Run::Get<Pointers>().singleTouch.Take();
    subscriptions_ += Run::Get<TheUI>().EditModeShow();
    beside->object->SetActive(true);
    sheet->SetLocalScale(0.94f);
    Tween::Scale(sheet, 1.f, 0.15f);
  }
  // Page values count from 1 and the arrays from 0: value 2 gives index 1, the friends page.
  const size_t index = size_t(page) - 1;
  // Must precede Choose: the other way round, this would close the page that the tab's callback
  // has just opened.
  Pages()[index]->ClosePanel();
  friends->ClearConversationViewModel();
  tab[index]->Choose();
}

void SocializePanel::CloseGuildChatPanel() {
  // A second call, such as another click during the fade, finds panelIsOn false and does nothing.
  if (!std::exchange(panelIsOn, false)) return;
  subscriptions_.End();
  Run::Get<OpenThings>().Remove(*object);
  GameManager::FriendsDataManager().SetFriendChatPanelClose();
  GameManager::GuildModule().RefreshSocialRedPoint();
  beside->object->SetActive(false);
  // Put off until the fade ends, so that the pages keep their contents while still visible.
  // Touches are refused from the start of the fade.
  const auto hide = [this] {
    ClosePages();
    object->SetActive(false);
  };
  Group* group = sheet->GetOrAdd<Group>();
  group->takesTouches = false;
  Tween::To<&Group::alpha>(group, 0, 0.12f, {.unscaled = true, .onComplete = hide});
}

void SocializePanel::ClosePages() {
  // Closes the pages that aren't open as well, so each ClosePanel must bear being called without
  // an OpenPanel before it.
  for (TabPanelBase* page : Pages()) page->ClosePanel();
}

}  // namespace game
