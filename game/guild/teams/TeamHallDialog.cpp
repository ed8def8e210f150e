/*
 * Runs the team window: the own team and its switches, a waiting invitation, and a tab each for
 * friends to invite and teams to join. ShowStart wires the buttons, subscribes to the social
 * signals and draws once. From then on, buttons mostly send requests, and the signals that follow
 * bring the window up to date through UpdateTeamView, which redraws the team, the invitation and
 * the open tab. Answers with teams take a shorter way: they are kept in found_, and drawn only
 * while their tab is open.
 */
#include "game/guild/teams/TeamHallDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/guild/views/PlayerInfoDialog.h"
#include "game/net/Underway.h"
#include "game/rules/ChatConst.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/friends/Friend.h"
#include "game/socialsdk/friends/FriendDB.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/socialsdk/users/UserState.h"

namespace game {

VIEW(TeamHallMemberItem, View)
VIEW(TeamHallTeamItem, View)
VIEW(TeamHallDialog, UI::Dialog)

namespace {

// Ties a switch's field in the group record to the event name that changes it on the server.
struct TeamSwitch {
  int LocalGroup::*value;
  const char* event;
};
// The order must match the toggles in setting, since both are read with the same index: toggle 1
// shows inviteSwitch and sends "group.invite.switch".
constexpr TeamSwitch kSwitches[] = {{&LocalGroup::muteSwitch, "group.mute.switch"},
                                    {&LocalGroup::inviteSwitch, "group.invite.switch"},
                                    {&LocalGroup::recommendSwitch, "group.recommend.switch"}};

}  // namespace

void TeamHallMemberItem::OnClickEvent() { PlayerInfoDialog::ShowDialog(user_.userID); }

void TeamHallDialog::ShowStart() {
  createBtn->busyWhile = [] { return Underway::Has("group.create"); };
  createBtn->onClick.Add(TeamHandler::CreateTeam);
  Listen<ChatRedPointInfo>([this] { ShowInvitation(); });
  shareBtn->onClick.Add(TeamHandler::Share);
  chatBtn->onClick.Add([this] {
    Close();
    UI::Show<TeamPreviewDialog>();
  });
  leaveBtn->onClick.Add([] {
    // The team's id is taken when the question is asked, so the answer applies to that team even
    // if the own team changes meanwhile.
    CommonMsgDialog::Ask(LanguageHelper::Text("team_leave_sure"),
                         [team = TeamHandler::GetTeamId()] { GuildModule::Group().QuitGroup(team); });
  });
  for (size_t i = 0; i < setting.size(); ++i)
    setting[i]->onChanged.Add([i](bool isOn) {
      GuildModule::Group().GroupSwitch(TeamHandler::GetTeamId(), isOn, kSwitches[i].event);
    });
  // Friends can be drawn at once from local data. Teams have to be asked for, and the list is
  // drawn when the answer reaches found_.
  teamsTab->onChanged.Add([this](bool isOn) {
    page->SetCurrentState(isOn ? "Teams" : "Friends");
    if (!isOn) return ShowFriends();
    searchBar->Clear();
    GuildModule::Group().GetTeamRecommend();
  });
  searchBar->Init("team");
  searchBar->onSearchAction.Add(
      [](const std::string& text) { GuildModule::Group().SearchGroup(text, GroupType::Team); });
  searchBar->onCancelAction.Add([] { GuildModule::Group().GetTeamRecommend(); });
  ListenToGroups();
  UpdateTeamView();
}

void TeamHallDialog::ListenToGroups() {
  auto& groups = GuildModule::Group().listener;
  // Takes any number of arguments, so one function fits signals that carry different things.
  const auto update = [this](const auto&...) { UpdateTeamView(); };
  subscriptions_ += groups.onJoinedGroupsChange.Subscribe(update);
  subscriptions_ += groups.onGroupSwitchChanged.Subscribe(update);
  subscriptions_ += groups.onMembersChange.Subscribe(update);
  subscriptions_ += groups.onGroupAllMemberList.Subscribe(update);
  subscriptions_ += SocialSdk::UserStateMod().listener.onUserStateChanged.Subscribe(update);
  subscriptions_ += SocialSdk::FriendMod().listener.onFriendAdded.Subscribe(update);
  subscriptions_ += SocialSdk::FriendMod().listener.onFriendDeleted.Subscribe(update);
  // Recommended and searched teams share found_, so the latest answer replaces the one before.
  const auto find = [this](const std::vector<LocalGroup>& teams) {
    found_ = teams;
    recTeams->SortAnew();
    // Both tabs use the same emptyPanel. Drawing teams while the friends are open would set it for
    // the wrong list.
    if (teamsTab->isOn) ShowTeams();
  };
  subscriptions_ += groups.onGroupTeamRecommendResp.Subscribe(find);
  subscriptions_ +=
      groups.onGroupSearchResp.Subscribe([find](GroupType type, const std::vector<LocalGroup>& teams) {
        if (type == GroupType::Team) find(teams);
      });
}

void TeamHallDialog::UpdateTeamView() {
  const auto team = TeamHandler::GetLocalTeam();
  membership->SetCurrentState(team ? "Member" : "Alone");
  teamIdText->Set(team ? LanguageHelper::Format("team_id", team->groupID)
                       : LanguageHelper::Text("team_none"));
  shareBtn->grey = !GuildModule::IsInClan();
  for (size_t i = 0; i < setting.size(); ++i) {
    // Without a team all switches show off and cannot be changed. In a team everybody sees their
    // state, but only the owner can change them.
    setting[i]->isOn = team && (*team).*kSwitches[i].value == Constant::SwitchOn;
    setting[i]->interactable = team && SocialHelper::IsSelf(team->ownerUserID);
  }

  std::vector<LocalUser> users;
  for (const LocalGroupMember& member : TeamHandler::GetLocalTeamMembers())
    users.push_back(VMTransfer::Transfer(member));
  // Without any members to show, the player stands alone in the list.
  if (users.empty()) users.push_back(UserDB::GetUserInfo(SocialHelper::UserId()));
  teamMembers.Show(users, &LocalUser::userID, [](TeamHallMemberItem& row, const LocalUser& user) {
    row.Setup(user);
    // Only the owner sees the remove button, and not on their own row.
    row.actionBtn->object->SetActive(!user.IsSelf() && SocialHelper::IsSelf(TeamHandler::GetOwnerId()));
    row.actionBtn->text = LanguageHelper::Text("team_remove");
    row.actionBtn->skin = "button/coral";
    row.actionBtn->onClick.Set([user] {
      CommonMsgDialog::Ask(LanguageHelper::Format("team_remove_sure", user.DisplayName()),
                           [team = TeamHandler::GetTeamId(), id = user.userID] {
                             GuildModule::Group().KickGroupUser(team, {id});
                           });
    });
  });
  ShowInvitation();
  // The open tab depends on the team too: a friend who has just joined must leave the invite list,
  // and the own team must leave the teams to join.
  teamsTab->isOn ? ShowTeams() : ShowFriends();
}

void TeamHallDialog::ShowInvitation() {
  const std::optional<LocalGroupInvite> invite = TeamInviteHandler::Newest();
  invitation->SetActive(invite.has_value());
  if (!invite) return;
  // Being shown counts as read, whether or not the player answers.
  TeamInviteHandler::MarkRead(*invite);
  const LocalUser host = UserDB::GetUserInfo(invite->inviterUserID);
  invitationText->Set(LanguageHelper::Format("team_create_withyou_tips", host.DisplayName()));
  // Each handler holds a copy of the invite, so a tap answers the one whose host is named in the
  // text.
  acceptBtn->onClick.Set([invite] { TeamInviteHandler::Respond(*invite, true); });
  refuseBtn->onClick.Set([invite] { TeamInviteHandler::Respond(*invite, false); });
}

// Shows the friends who are online and not in the team yet.
void TeamHallDialog::ShowFriends() {
  const std::string teamId = TeamHandler::GetTeamId();
  std::vector<LocalUser> users;
  for (const auto& [id] : FriendDB::GetFriendList())
    if (SocialSdk::UserStateMod().GetUserStateData(id).stateType == UserStateType::OnLine &&
        !GroupDB::IsGroupMember(teamId, id))
      users.push_back(UserDB::GetUserInfo(id));
  emptyPanel->SetActive(users.empty());
  recFriends.Show(users, &LocalUser::userID, [this](TeamHallMemberItem& row, const LocalUser& user) {
    row.Setup(user);
    row.actionBtn->text = LanguageHelper::Text("team_invite_button");
    row.actionBtn->grey = !TeamHandler::MayInvite();
    // Rows are set up again with each redraw, so invited_ has to remember who was asked; otherwise
    // the button would come back to life.
    row.actionBtn->SetInteractable(!invited_.contains(user.userID), LanguageHelper::Text("apply_success"));
    row.actionBtn->onClick.Set([this, &row, id = user.userID] {
      // If the invitation did not go out, nothing is remembered and the button stays usable.
      if (!TeamHandler::InviteUserToGroup(id)) return;
      invited_.insert(id);
      row.actionBtn->interactable = false;
    });
  });
}

void TeamHallDialog::ShowTeams() {
  // Filters a copy and leaves found_ whole. With A, B and C found and B the own team, A and C
  // show; once B is left, the next redraw shows all three without a new request.
  std::vector<LocalGroup> teams = found_;
  std::erase_if(teams,
                [own = TeamHandler::GetTeamId()](const LocalGroup& team) { return team.groupID == own; });
  emptyPanel->SetActive(teams.empty());
  recTeams.Show(teams, &LocalGroup::groupID, [](TeamHallTeamItem& row, const LocalGroup& team) {
    row.teamName->Set(TeamHandler::NameOf(team));
    row.members->Set(std::to_string(team.memberCount));
    row.joinBtn->busyWhile = [] { return Underway::Has("group.join"); };
    row.joinBtn->onClick.Set([id = team.groupID] { TeamHandler::JoinTeam(id); });
  });
}

}  // namespace game
