#include "game/guild/teams/TeamHandler.h"

#include "engine/core/Scheduler.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/protocol/Social.h"
#include "game/shell/GameManager.h"
#include "game/shell/PerSignIn.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

struct InviteQuestion : PerSignIn {
  Ref<CommonMsgDialog> dialog;
  // The teams whose invitations have popped up, and those whose invitations were read in the team's window.
  std::set<std::string> asked, seen;
  StopScope life;
};

// What a team is called when it is founded. Players change their names, and it doesn't follow.
std::string NameWhenFounded(const std::string& founder) { return fmt::format("Player {}'s Team", founder); }

void Found(const SocialGroup::UserIds& guests) {
  sdk::GroupInfo team;
  team.set_groupname(NameWhenFounded(SocialHelper::UserId()));
  team.set_grouptype(decltype(team.grouptype())(GroupType::Team));
  GuildModule::Group().CreateGroup(team, guests);
}

void Respond(LocalGroupInvite invite, bool accepts) {
  std::erase_if(GroupDB::GroupInvites(),
                [&](const LocalGroupInvite& other) { return other.groupID == invite.groupID; });
  InviteQuestion& questions = Run::Get<InviteQuestion>();
  questions.asked.erase(invite.groupID);  // whoever invites again asks anew
  questions.seen.erase(invite.groupID);
  GameManager::GuildModule().RefreshSocialRedPoint();
  if (accepts)
    GuildModule::Group().AcceptGroupInvite(invite.groupID, invite.inviterUserID);
  else
    GuildModule::Group().RefuseGroupInvite(invite.groupID, invite.inviterUserID);
  TeamInviteHandler::TryShowNotification();
}

// One question after the other. Until the answer the invitation goes on waiting: the player or a lost line
// may close the question.
void AskAbout(const LocalGroupInvite& invite) {
  Ref<CommonMsgDialog>& question = Run::Get<InviteQuestion>().dialog;
  if (question) return;
  question = UI::Show<CommonMsgDialog>(
      {.title = LanguageHelper::Text("home_people"),
       .msg = LanguageHelper::Format("team_create_withyou_tips",
                                     UserDB::GetUserInfo(invite.inviterUserID).DisplayName()),
       .btnTxtPositive = LanguageHelper::Text("clan_join"),
       .btnTxtNegative = LanguageHelper::Text("clan_refuse"),
       .positiveAction = [invite] { Respond(invite, true); },
       .negativeAction = [invite] { Respond(invite, false); },
       .showCloseBtn = true});
}

// The first question may have been closed unread.
Task<> AskOnceMore(LocalGroupInvite invite, std::stop_token stop) {
  constexpr double kLater = 180;  // seconds
  co_await Delay(kLater, stop);
  const auto ask = [invite] {
    if (TeamInviteHandler::MayAccept() && !Run::Get<InviteQuestion>().seen.contains(invite.groupID) &&
        std::ranges::count(TeamInviteHandler::Waiting(), invite.Id(), &LocalGroupInvite::Id) > 0)
      AskAbout(invite);
  };
  GameManager::UIModule().ShowModuleDialogOrCache({"TeamInviteAgain", ask});
}

}  // namespace

void TeamHandler::CreateTeam() { Found({}); }

bool TeamHandler::MayInvite() {
  const auto team = GetLocalTeam();
  return !team || team->inviteSwitch == Constant::SwitchOn || SocialHelper::IsSelf(team->ownerUserID);
}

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
  if (own && (own->memberCount > 1 || own->groupID == teamId)) return Toast("team_application_fail_in_team");
  GuildModule::Group().JoinGroup(teamId, "");
}

void TeamHandler::Share() {
  const auto team = GetLocalTeam();
  if (!team) return Toast("pls_in_team");
  if (!GuildModule::IsInClan()) return Toast("pls_in_clan");
  SocialController::Instance().integration.SendShareBattleTeamMessage(*team, GuildModule::GroupID(),
                                                                      ChatConst::ClanChatType);
  Toast("share_sucess");
}

Phrase TeamHandler::NameOf(const LocalGroup& team) {
  if (team.groupName != NameWhenFounded(team.creatorUserID)) return team.groupName;
  return LanguageHelper::Format("team_of", UserDB::GetUserInfo(team.ownerUserID).DisplayName());
}

const std::vector<LocalGroupInvite>& TeamInviteHandler::Waiting() {
  std::vector<LocalGroupInvite>& invites = GroupDB::GroupInvites();
  // The player may have come in another way.
  std::erase_if(invites,
                [](const LocalGroupInvite& one) { return GroupDB::GetJoinedGroup(one.groupID).has_value(); });
  return invites;
}

bool TeamInviteHandler::MayAccept() {
  const auto team = TeamHandler::GetLocalTeam();
  return !Waiting().empty() && (!team || team->memberCount <= 1);
}

void TeamInviteHandler::TryShowNotification() {
  const auto ask = [] {
    InviteQuestion& questions = Run::Get<InviteQuestion>();
    if (!MayAccept() || questions.seen.contains(Waiting().back().groupID) ||
        !questions.asked.insert(Waiting().back().groupID).second)
      return;
    Forget(AskOnceMore(Waiting().back(), questions.life.Token()));
    AskAbout(Waiting().back());
  };
  GameManager::UIModule().ShowModuleDialogOrCache({"TeamInvite", ask});
}

void TeamInviteHandler::NoteSeen() {
  if (MayAccept()) Run::Get<InviteQuestion>().seen.insert(Waiting().back().groupID);
}

void TeamInviteHandler::Answer(bool accepts) {
  if (!Waiting().empty()) Respond(Waiting().back(), accepts);
}

}  // namespace game
