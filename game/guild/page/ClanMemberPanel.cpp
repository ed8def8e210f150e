// The developers' list of a clan's members; players have CommunityHomeDialog.
#include "game/guild/page/ClanMemberPanel.h"

#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/page/ClanRoleDialog.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/guild/views/PlayerInfoDialog.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupRoleUtil.h"
#include "game/socialsdk/users/UserState.h"

namespace game {

// Lists the clan's members by score and offers actions on one of them. The panel reads and sorts
// the whole list again when a member or a user's state changes, and gives the rows a handler that
// opens a bubble at the tapped row. The bubble's buttons lead to further dialogs; kicking out and
// handing over the clan send their request only from the callback of a question.
VIEW(ClanMemberItem, View)
VIEW(ClanMemberPanel, View)
VIEW(ClanMemberBubble, View)

namespace {

// A member without a cached user record gets the score of a default one, so the sort and the row
// can treat both alike.
int ScoreOf(const LocalGroupMember& member) {
  return UserDBCache::GetUserInfoEx(member.userID).value_or(LocalUserEx()).pvpScore;
}

}  // namespace

void ClanMemberItem::Setup(const LocalGroupMember& member, const std::vector<LocalGroupRole>& roles,
                           std::function<void(Object& row)> onClickBubbleEvent) {
  onClickBubbleEvent_ = std::move(onClickBubbleEvent);
  PlayerView::Setup(VMTransfer::Transfer(member));
  // The member's roleLevel is matched with the roleId of the roles. If none fits, the text is
  // emptied, so that a reused row doesn't keep an old role.
  const auto role = std::ranges::find(roles, member.roleLevel, &LocalGroupRole::roleId);
  roleText->Set(role == roles.end() ? Phrase() : GroupRoleUtil::GetRoleName(*role));
  trophyText->Set(std::to_string(ScoreOf(member)));
}

void ClanMemberItem::OnClickEvent() {
  if (onClickBubbleEvent_ && !user_.IsSelf()) return onClickBubbleEvent_(*object);
  PlayerInfoDialog::ShowDialog(user_.userID);
}

void ClanMemberPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The clan's id is asked for at each event, so the test follows the player into another clan
  // while the panel is open.
  subscriptions_ +=
      GuildModule::Group().listener.onMembersChange.Subscribe([this](const LocalGroupMember& member) {
        if (member.groupID == GuildModule::GroupID()) UpdateTeamView();
      });
  subscriptions_ += SocialSdk::UserStateMod().listener.onUserStateChanged.Subscribe(
      [this](const auto&...) { UpdateTeamView(); });
  UpdateTeamView();
}

// The members with the highest score come first.
void ClanMemberPanel::UpdateTeamView() {
  std::vector<LocalGroupMember> members = GuildModule::GetMemberList();
  // Stable, so members with equal scores keep the order of GetMemberList. Scores of 300, 500 and
  // 300 become 500, then the first 300, then the second.
  std::ranges::stable_sort(members, std::greater(), ScoreOf);
  memberParent.Show(
      members, &LocalGroupMember::userID,
      [roles = ClanHandler::GetGroupRoles()](ClanMemberItem& row, const LocalGroupMember& member) {
        row.Setup(member, roles, [member](Object& at) {
          CommonBaseBubble::CreateBubble<ClanMemberBubble>(at)->SetData(member);
        });
      });
}

void ClanMemberBubble::SetData(const LocalGroupMember& member) {
  const LocalUser user = VMTransfer::Transfer(member);
  const std::string owner = ClanHandler::GetLocalClan().value_or(LocalGroup()).ownerUserID;
  transferBtn->object->SetActive(SocialHelper::IsSelf(owner));
  // Closes the bubble before the action runs. The actions hold copies of the member and user and
  // use nothing of the bubble.
  const auto choose = [this](Button& button, std::function<void()> action) {
    button.onClick.Add([this, action] {
      CloseBubble();
      action();
    });
  };
  choose(*transferBtn, [member, user] { ClanTransferDialog::ShowDialog(member.groupID, user); });
  choose(*kickOutBtn, [member, user] {
    CommonMsgDialog::Ask(
        LanguageHelper::Format("guild_kick_out", user.DisplayName()),
        [member] { GuildModule::Group().KickGroupUser(member.groupID, {member.userID}); }, {}, "tip");
  });
  choose(*roleBtn, [member] { UI::Show<ClanRoleGrandDialog>(member); });
  choose(*playerInfoBtn, [user] { PlayerInfoDialog::ShowDialog(user.userID); });
}

// The heir's name is needed just for the question, so the callback keeps the ids alone.
// ClanRoleGrandDialog comes here too when the owner's role is picked, so both ways ask the same
// thing.
void ClanTransferDialog::ShowDialog(const std::string& groupId, const LocalUser& heir) {
  CommonMsgDialog::Ask(
      LanguageHelper::Format("transfer_desc", heir.DisplayName()),
      [groupId, id = heir.userID] { GuildModule::Group().TransferGroup(groupId, id); }, {}, "transfer");
}

}  // namespace game
