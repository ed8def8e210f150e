/*
 * Decides what the player may do with their team and with invitations to groups, and hands the
 * requests to GuildModule::Group(). The joined groups and the invitations are read from GroupDB on
 * each call, so no copy of them is kept here. What is stored is the list of group ids under
 * kReadKey in the local data. An invitation goes from Waiting through Newest to
 * TryShowNotification and Ask, whose two buttons end in Respond. Ask puts the group's id on the
 * read list, and Respond takes it off.
 */
#include "game/guild/teams/TeamHandler.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/protocol/Social.h"
#include "game/rules/Names.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// The teams whose invitations the player has read, in a question or in the team's window.
constexpr std::string_view kReadKey = "TeamInvitesRead";
std::vector<std::string> InvitesRead() {
  return GameManager::LocalDataModule().Read<std::vector<std::string>>(kReadKey);
}

// What a team is called when it is founded. Players change their names, and it doesn't follow.
void Found(const SocialGroup::UserIds& guests) {
  sdk::GroupInfo team;
  team.set_groupname(TeamNameOf(SocialHelper::UserId()));
  team.set_grouptype(decltype(team.grouptype())(GroupType::Team));
  GuildModule::Group().CreateGroup(team, guests);
}

}  // namespace

void TeamHandler::CreateTeam() { Found({}); }

// Without a team this is true, because InviteUserToGroup then founds one with the guest in it. In
// a team either the switch is on or the player is the owner.
bool TeamHandler::MayInvite() {
  const auto team = GetLocalTeam();
  return !team || team->inviteSwitch == Constant::SwitchOn || SocialHelper::IsSelf(team->ownerUserID);
}

// True means that the request was handed on, not that the guest was reached: neither branch looks
// at a result before the notice is shown.
bool TeamHandler::InviteUserToGroup(const std::string& userId) {
  if (!MayInvite()) {
    Toast("insufficient_permissions");
    return false;
  }
  if (IsInTeam())
    GuildModule::Group().InviteUserToGroup(GetTeamId(), {userId});
  else
    Found({userId});
  Toast("team_invite");
  return true;
}

// A player who is alone in their team gives it up for the other team: the server does both at once.
void TeamHandler::JoinTeam(const std::string& teamId) {
  const auto own = GetLocalTeam();
  // Alone in team A, the player can join B but not A again. With a second member in A (memberCount
  // 2) B is refused as well.
  if (own && (own->memberCount > 1 || own->groupID == teamId)) return Toast("team_application_fail_in_team");
  GuildModule::Group().JoinGroup(teamId, "");
}

void TeamHandler::Share() {
  const auto team = GetLocalTeam();
  if (!team) return Toast("pls_in_team");
  // The card goes to the clan's chat, so it needs a clan besides the team. Nothing is sent after
  // the detour to the clan window: the player has to share again.
  if (!GuildModule::IsInClan()) {
    Toast("pls_in_clan");
    return CommunityHomeDialog::ShowDialog();
  }
  SocialController::Instance().integration.SendShareBattleTeamMessage(*team, GuildModule::GroupID(),
                                                                      ChatConst::ClanChatType);
  Toast("share_sucess");
}

Phrase TeamHandler::NameOf(const LocalGroup& team) {
  // The stored name is compared with the one Found gives, which is made from the founder's id, so
  // a match means that nobody has renamed the team. If A founded it and B owns it now, the stored
  // name still comes from A, while the player reads the phrase with B's present name.
  if (team.groupName != TeamNameOf(team.creatorUserID)) return team.groupName;
  return LanguageHelper::Format("team_of", UserDB::GetUserInfo(team.ownerUserID).DisplayName());
}

std::vector<LocalGroupInvite> TeamInviteHandler::Waiting() {
  // A reversed copy: the last entry of GroupDB comes first, which Newest relies on when it returns
  // its first match. Erasing from it leaves GroupDB as it is.
  std::vector<LocalGroupInvite> waiting(GroupDB::GroupInvites().rbegin(), GroupDB::GroupInvites().rend());
  std::erase_if(waiting, [](const LocalGroupInvite& invite) {
    const auto own = GroupDB::GetJoinedGroupByType(invite.groupType);
    // In a clan, invitations to clans drop out whatever its size. Those to teams stay while
    // memberCount is 1 and drop out from 2, the same bound that JoinTeam sets.
    return own && (invite.groupType == GroupType::Clan || own->memberCount > 1);
  });
  return waiting;
}

std::optional<LocalGroupInvite> TeamInviteHandler::Newest(GroupType type, const std::string& inviter) {
  for (const LocalGroupInvite& invite : Waiting())
    if (invite.groupType == type && (inviter.empty() || invite.inviterUserID == inviter)) return invite;
  return {};
}

// Searches only what Waiting lets through, so an invitation that GroupDB holds but the player
// can't answer now gives nothing.
std::optional<LocalGroupInvite> TeamInviteHandler::To(const std::string& groupId) {
  for (const LocalGroupInvite& invite : Waiting())
    if (invite.groupID == groupId) return invite;
  return {};
}

// Goes by the group and not by the inviter: a second person's invitation to the same group counts
// as read too, until Respond removes the id.
bool TeamInviteHandler::IsRead(const LocalGroupInvite& invite) {
  return std::ranges::count(InvitesRead(), invite.groupID) > 0;
}

void TeamInviteHandler::MarkRead(const LocalGroupInvite& invite) {
  // Keeps each id on the list once and spares a write for what is already there.
  if (IsRead(invite)) return;
  std::vector<std::string> read = InvitesRead();
  read.push_back(invite.groupID);
  GameManager::LocalDataModule().Write(kReadKey, read);
}

void TeamInviteHandler::TryShowNotification() {
  // Clans go before teams, and the return allows one question in a call. During the guide nothing
  // is asked or marked, so the invitation is still unread at a later call.
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    const std::optional<LocalGroupInvite> invite = Newest(type);
    if (invite && !IsRead(*invite) && !Run::Get<Situation>().IsInGuide()) return Ask(*invite);
  }
}

void TeamInviteHandler::Ask(const LocalGroupInvite& invite) {
  // Marked before there is an answer, so that closing the window without one doesn't bring the
  // same question back. The invitation itself stays in GroupDB.
  MarkRead(invite);
  const std::string host = UserDB::GetUserInfo(invite.inviterUserID).DisplayName();
  const bool isClan = invite.groupType == GroupType::Clan;
  // Both actions hold their own copy of the invitation, as they run long after this call, when the
  // caller's object may be gone.
  UI::Show<CommonMsgDialog>({.title = LanguageHelper::Text(isClan ? "clan_title" : "home_people"),
                             .msg = isClan ? LanguageHelper::Format("clan_invitation", host, invite.groupName)
                                           : LanguageHelper::Format("team_create_withyou_tips", host),
                             .btnTxtPositive = LanguageHelper::Text("clan_join"),
                             .btnTxtNegative = LanguageHelper::Text("clan_refuse"),
                             .positiveAction = [invite] { Respond(invite, true); },
                             .negativeAction = [invite] { Respond(invite, false); },
                             .showCloseBtn = true});
}

void TeamInviteHandler::Respond(const LocalGroupInvite& invite, bool accepts) {
  // The invitation leaves GroupDB and the read list first, so that the red point and the requests'
  // panel are refreshed without it. The answer to the server comes last and isn't waited for.
  GroupDB::ForgetInvites(invite.groupID);
  std::vector<std::string> others = InvitesRead();
  std::erase(others, invite.groupID);  // whoever invites again asks anew
  GameManager::LocalDataModule().Write(kReadKey, others);
  GameManager::GuildModule().RefreshSocialRedPoint();
  GameManager::FriendsDataManager().RefreshApplyPanelData();
  if (accepts)
    GuildModule::Group().AcceptGroupInvite(invite.groupID, invite.inviterUserID);
  else
    GuildModule::Group().RefuseGroupInvite(invite.groupID, invite.inviterUserID);
}

}  // namespace game
