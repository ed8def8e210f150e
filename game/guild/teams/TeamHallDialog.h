// The own team with its members and switches, and beside it friends to invite and teams to join.
#pragma once
#include <set>

#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/views/PlayerView.h"
#include "game/guild/views/SearchBar.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

// A tap opens their card. The button is the list's to name.
class TeamHallMemberItem : public PlayerView {
 public:
  Part<AnimatedButton> actionBtn;
  FIELDS_OF(PlayerView, actionBtn)

 private:
  void OnClickEvent() override;
};

class TeamHallTeamItem : public View {
 public:
  Part<Text> teamName, members;
  Part<Button> joinBtn;
  FIELDS(teamName, members, joinBtn)
};

class TeamHallDialog : public UI::Dialog {
 public:
  Part<StateRoot> membership, page;
  Part<Text> teamIdText;
  List<TeamHallMemberItem> teamMembers, recFriends;
  List<TeamHallTeamItem> recTeams;
  Part<Object> invitation;
  Part<Text> invitationText;
  Part<Button> acceptBtn, refuseBtn, createBtn, leaveBtn, shareBtn, chatBtn;
  std::array<Part<Toggle>, 3> setting;
  Part<Toggle> friendsTab, teamsTab;
  Part<SearchBar> searchBar;
  Part<Object> emptyPanel;
  FIELDS(membership, page, teamIdText, teamMembers, recFriends, recTeams, invitation, invitationText,
         acceptBtn, refuseBtn, createBtn, leaveBtn, shareBtn, chatBtn, setting, friendsTab, teamsTab,
         searchBar, emptyPanel)

  void ShowStart() override;

 private:
  void ListenToGroups();
  void UpdateTeamView();
  void ShowInvitation();
  void ShowFriends();
  void ShowTeams();

  std::vector<LocalGroup> found_;
  std::set<std::string> invited_;  // from this window: they need time to answer
};

}  // namespace game
