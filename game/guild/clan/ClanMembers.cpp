/*
 * Fills the rows of a clan's member list and runs what opens from a row: a small bubble, and from
 * it a dialog that changes a member's role or removes the member. Rows are drawn at once from the
 * profiles already held, and the list is refreshed as replies bring more. A smaller role number is
 * a higher rank, and this order decides both the sorting and who may manage whom. Changes of role
 * and removals go out as requests through GuildModule::Group(), and the shown member itself is not
 * edited here.
 */
#include "game/guild/clan/ClanMembers.h"

#include "game/guild/GuildModule.h"
#include "game/guild/bridge/ClanHandler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/protocol/Game.h"
#include "game/rules/ChatConst.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialViews.h"
#include "game/social/friends/UserInfoCache.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/users/LocalUser.h"

namespace game {

VIEW(GuildMemberItem, View)
VIEW(GuildMemberBubble, View)
VIEW(GuildLimitsEditItem, View)
VIEW(GuildEditMemberDialog, UI::Dialog)

namespace {

// The next reply may still be about others, who were asked for just before.
void RefreshOnceKnown(Ref<ListView> list, std::vector<std::string> userIds) {
  // Waits for one reply at a time and adds itself again while an id is still unknown. With A and B
  // asked for, a reply that brings only A refreshes the list and then waits on for B. It ends when
  // all are known or the list is gone.
  GameManager::FriendsDataManager().AddUserInfoTrigger([list, userIds = std::move(userIds)] {
    if (!list) return;
    list->Refresh();
    const auto isKnown = [](const std::string& id) {
      return GameManager::FriendsDataManager().KnownUserInfo(id) != nullptr;
    };
    if (!std::ranges::all_of(userIds, isKnown)) RefreshOnceKnown(list, userIds);
  });
}

}  // namespace

void RefreshWithProfiles(Ref<ListView> list, std::vector<std::string> userIds) {
  if (userIds.empty()) return;
  // The trigger is set before the query goes out, and while userIds is still whole, since the next
  // line moves it away.
  RefreshOnceKnown(list, userIds);
  GameManager::FriendsDataManager().QueryUserInfosForType(std::move(userIds), QueryUserInfoType::groupInfo);
}

void GuildMemberItem::ShowAll(List<GuildMemberItem> list, std::vector<LocalGroupMember> members) {
  // Ascending numbers put the highest rank first, and a stable sort keeps equals in the order they
  // came: 3, 1, 3 becomes 1, 3, 3 with both 3s as before.
  std::ranges::stable_sort(members, {}, &LocalGroupMember::roleLevel);
  list.Show(members, &LocalGroupMember::userID,
            [](GuildMemberItem& row, const LocalGroupMember& member) { row.InitGuildMemberItem(member); });
  std::vector<std::string> ids;
  for (const LocalGroupMember& member : members) ids.push_back(member.userID);
  RefreshWithProfiles(list, std::move(ids));
}

void GuildMemberItem::Awake() {
  // Reads member_ at the tap, so this one handler serves whichever member the row shows by then.
  cell->onClick.Add([this] {
    if (SocialHelper::IsSelf(member_.userID)) return;
    CommonBaseBubble::Open<GuildMemberBubble>(*object, member_);
  });
}

void GuildMemberItem::InitGuildMemberItem(const LocalGroupMember& member) {
  member_ = member;
  const LocalUser user = VMTransfer::Transfer(member);
  // Read anew at each fill, which is why refreshing the list is enough to correct levels and
  // scores after a reply.
  const ws::UserInfoEx& profile = GameManager::FriendsDataManager().GetUserInfoEx(member.userID);
  look->SetCurrentState(user.IsSelf() ? "Own" : "Other");
  face->sprite = FaceOf(user);
  nameText->Set(user.DisplayName());
  levelText->Set(std::to_string(profile.userinfo().level()));
  postText->Set(GuildModule::GetGuildMemberRoleLanguageKey(member.roleLevel));
  onlineText->Set(member.groupID == GuildModule::GroupID() ? GuildModule::GetUserState(member.userID)
                                                           : Phrase());
  leagueScore->Set(std::to_string(profile.guildcontributscore()));
  helpScore->Set(std::to_string(profile.helptimes()));
}

void GuildMemberBubble::SetBubbleData(const LocalGroupMember& member) {
  using enum RolePowerType;
  // A larger number is a lower rank, and equals are not below: with an own role of 2, a member at
  // 3 can be managed, but not one at 2 or 1.
  const bool isBelow = member.groupID == GuildModule::GroupID() &&
                       member.roleLevel > ClanHandler::GetMemberRole(SocialHelper::UserId());
  // Either power is enough to open the dialog, which hides its kick button from those who lack
  // that power.
  manageBtn->object->SetActive(
      isBelow && (GuildModule::May(GroupMangeMemberChange) || GuildModule::May(GroupMangeKick)));
  // Both handlers hold a copy, as the member passed in is a reference that need not outlive this
  // call.
  visitBtn->onClick.Add([this, member] {
    VisitUserHomeDialog::ShowDialog(VMTransfer::Transfer(VMTransfer::Transfer(member)));
    CloseBubble();
  });
  manageBtn->onClick.Add([this, member] {
    UI::Show<GuildEditMemberDialog>(member);
    CloseBubble();
  });
}

std::vector<int> GuildEditMemberDialog::RolesOfferedBy(int ownRole) {
  using enum GuildRoleType;
  std::vector<int> offered;
  // The comparison is strict, so only the president can hand out their own role.
  for (const GuildRoleType role : {President, VicePresident, Member})
    if (ownRole == int(President) || int(role) > ownRole) offered.push_back(int(role));
  return offered;
}

void GuildEditMemberDialog::ShowStart() {
  if (dialogContext.userID.empty()) return Close();
  const LocalUser user = VMTransfer::Transfer(dialogContext);
  face->sprite = FaceOf(user);
  levelText->Set(std::to_string(VMTransfer::Transfer(user).level()));
  nameText->Set(user.DisplayName());
  postText->Set(GuildModule::GetGuildMemberRoleLanguageKey(dialogContext.roleLevel));
  // Starts from the present role, so saving without a choice sends no request.
  Choose(dialogContext.roleLevel);
  kickOutBtn->object->SetActive(GuildModule::May(RolePowerType::GroupMangeKick));
  kickOutBtn->onClick.Add([this] {
    Confirm("guild_tip_window_kickout_label", [member = dialogContext] {
      GuildModule::Group().KickGroupUser(member.groupID, {member.userID});
    });
  });
  saveBtn->onClick.Add([this] { Save(); });
}

void GuildEditMemberDialog::Choose(int role) {
  // Set before the rows are filled, because they compare against it. A tap on a row comes back
  // here, and the refill moves the mark.
  limitsType_ = role;
  roles.Show(RolesOfferedBy(ClanHandler::GetMemberRole(SocialHelper::UserId())),
             [this](GuildLimitsEditItem& item, int offered) {
               item.label->Set(GuildModule::GetGuildMemberRoleLanguageKey(offered));
               item.detail->Set(GuildModule::GetGuildMemberRoleDesLanguageKey(offered));
               item.Offer(offered == limitsType_, [this, offered] { Choose(offered); });
             });
}

void GuildEditMemberDialog::Save() {
  const LocalGroupMember member = dialogContext;
  // Handing over the clan is a request of its own and is confirmed first. Confirm closes the
  // dialog later, so this returns without closing it.
  if (limitsType_ == int(GuildRoleType::President))
    return Confirm("guild_tip_window_assignment_label",
                   [member] { GuildModule::Group().TransferGroup(member.groupID, member.userID); });
  if (limitsType_ != member.roleLevel)
    GuildModule::Group().SetGroupMemberInfo(member.groupID, member.userID, limitsType_);
  Close();
}

void GuildEditMemberDialog::Confirm(std::string tipKey, std::function<void()> action) {
  // The action runs on yes even if this dialog has gone meanwhile, and the Ref guards only the
  // closing. On no, the dialog stays open.
  TextTipDialog::ShowDialog("notice", std::move(tipKey), [self = Ref(this), action] {
    action();
    if (self) self->Close();
  });
}

}  // namespace game
