/*
 * Shows the team's chat while the player has a team, and the empty panel while they have none.
 * SetView reads this afresh at the start and at each change of the joined groups, so the open
 * window follows when a team is founded or left. TeamHomeTip lets its red point follow Unread.
 */
#include "game/guild/teams/TeamPreviewDialog.h"

#include "engine/ui/View.h"
#include "game/guild/GuildModule.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/rules/ChatConst.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

VIEW(TeamPreviewDialog, UI::Dialog)
VIEW(TeamHomeTip, View)

void TeamPreviewDialog::ShowStart() {
  subscriptions_ +=
      GuildModule::Group().listener.onJoinedGroupsChange.Subscribe([this](const LocalGroup&) { SetView(); });
  hallBtn->onClick.Add([this] {
    Close();
    UI::Show<TeamHallDialog>();
  });
  SetView();
}

void TeamPreviewDialog::SetView() {
  const auto team = TeamHandler::GetLocalTeam();
  emptyPanel->SetActive(!team);
  if (team)
    chatPanel->Enter({TeamHandler::NameOf(*team), team->groupID, ChatConst::TeamChatType});
  else
    chatPanel->Leave();
}

void TeamHomeTip::Awake() { redPointUI->Follow(Unread); }
Waiting TeamHomeTip::Unread() { return {.toCollect = SocialSdk::RedDot(SocialSdk::RedDotKey_TeamChat)}; }

}  // namespace game
