/*
 * Holds the four pages of the clan's window together and decides which tabs can be seen. ShowStart
 * connects events, buttons and tabs, then InitGuildHomeShow shows the tabs that fit and chooses
 * one, and that tab's change opens its page. Joining or leaving a clan while the window is open
 * makes the choice again.
 */
#include "game/guild/clan/CommunityHomeDialog.h"

#include "game/events/GuildLeagueModule.h"
#include "game/guild/GuildModule.h"
#include "game/guild/SocializePanel.h"
#include "game/rules/ChatConst.h"
#include "game/scene/SpecialTaps.h"
#include "game/shell/GameManager.h"
#include "game/social/friends/FriendDialog.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/general/TabPanelBase.h"

namespace game {

VIEW(CommunityHomeDialog, UI::Dialog)

using enum GuildHomePanelType;

void CommunityHomeDialog::ShowDialog(GuildHomePanelType type) {
  if (Admits(UnlockModuleType::LaborUnion)) UI::Show<CommunityHomeDialog>({type});
}

void CommunityHomeDialog::ShowStart() {
  auto& groups = GuildModule::Group().listener;
  subscriptions_ += groups.onJoinedGroupAdded.Subscribe([this](const LocalGroup& group) {
    // Other types of groups are reported here as well, and they leave the window as it is.
    if (group.groupType == GroupType::Clan) InitGuildHomeShow(Default);
  });
  subscriptions_ += groups.onJoinedGroupDeleted.Subscribe([this](const LocalGroup& group) {
    if (group.groupType == GroupType::Clan) InitGuildHomeShow(Default);
  });

  requestPoint->Follow(
      [] { return Waiting{.toCollect = GameManager::GuildModule().GetGuildApplicationRedPoint()}; });
  chatBtn->onClick.Add([] { SocializePanel::Open(SocialPanelTabType::ClanPage); });
  leagueBtn->onClick.Add([] { GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog(); });
  inviteBtn->onClick.Add([] { UI::Show<FriendDialog>({.invitesToClan = true}); });
  for (size_t i = 0; i < tab.size(); ++i)
    tab[i]->onChanged.Add([this, i](bool isOn) {
      if (isOn) SwitchPanelShow(i);
    });
  // Comes after the tabs have their handlers, because choosing a tab is what opens a page.
  InitGuildHomeShow(dialogContext.Type);
}

void CommunityHomeDialog::CloseStart() {
  // Asks for the clan's data once more on the way out. Without a clan there is no id to ask with.
  if (GuildModule::IsInClan()) GuildModule::Group().GetGroupInfo(GuildModule::GroupID());
}

void CommunityHomeDialog::InitGuildHomeShow(GuildHomePanelType type) {
  // A friend may have founded a clan a moment ago, and one that has just been left may be joined again.
  GameManager::GuildModule().GetGroupRec();
  const bool isMember = GuildModule::IsInClan();
  tab[size_t(JoinGuild)]->object->SetActive(!isMember);
  tab[size_t(GuildPanel)]->object->SetActive(isMember);
  for (const auto& button : {chatBtn, leagueBtn}) button->object->SetActive(isMember);
  inviteBtn->object->SetActive(GuildModule::May(RolePowerType::GroupInvite));
  // Membership settles Default, JoinGuild and GuildPanel (-1, 0 and 1), so a member sent to
  // JoinGuild lands on GuildPanel. SearchGuild and RequestGuild stay as asked. It also turns -1
  // into a valid index for the next line.
  if (type < SearchGuild) type = isMember ? GuildPanel : JoinGuild;
  tab[size_t(type)]->Choose();
}

void CommunityHomeDialog::SwitchPanelShow(size_t index) {
  // The order has to match GuildHomePanelType, since the index is the tab's: 2 opens the search.
  const std::array<TabPanelBase*, 4> panels = {join.Get(), home.Get(), search.Get(), requests.Get()};
  for (TabPanelBase* panel : panels) panel->ClosePanel();
  panels[index]->OpenPanel();
}

}  // namespace game
