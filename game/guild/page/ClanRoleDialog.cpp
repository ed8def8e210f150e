// The developers' window for the roles in a clan; players have GuildEditMemberDialog.
#include "game/guild/page/ClanRoleDialog.h"

#include "engine/core/Utf8.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/clan/CreateCommunityDialog.h"
#include "game/guild/page/ClanMemberPanel.h"
#include "game/guild/views/CommonMsgDialog.h"
#include "game/rules/Names.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupRoleUtil.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

// Edits the clan's roles and gives members other ones. ClanRoleDialog works on role_, a copy of
// one stored role: toggles change the copy, the confirm button sends it, and leaving the role or
// the dialog first compares it with GroupDB. Names for new and renamed roles come from
// EditorNameDialog, which lets CheckRoleName judge them. ClanRoleGrandDialog marks a role for one
// member and sends it after a question, or passes on to ClanTransferDialog for the owner's role.
VIEW(ClanRolePermEditorItem, View)
VIEW(ClanRoleDialog, UI::Dialog)
VIEW(ClanRoleGrandDialog, UI::Dialog)
VIEW(EditorNameDialog, UI::Dialog)

namespace {

// Both ends are allowed: 2 and 16 characters pass, 1 and 17 don't. The check and the text of the
// rule share these values, so they can't drift apart.
constexpr int kShortestRoleName = 2, kLongestRoleName = 16;

Phrase RoleNameRule() {
  return LanguageHelper::Format("rename_check_error", kShortestRoleName, kLongestRoleName);
}
int OwnRole() { return ClanHandler::GetMemberRole(SocialHelper::UserId()); }

// The field starts empty for a rename as well, since the content handed over is "".
void AskForRoleName(std::string_view titleKey, std::function<void(const std::string&)> onConfirm) {
  UI::Show<EditorNameDialog>({LanguageHelper::Text(titleKey), RoleNameRule(), "",
                              ClanRoleDialog::CheckRoleName, std::move(onConfirm)});
}

}  // namespace

void ClanRoleDialog::ShowStart() {
  // Leaves before anything is subscribed or drawn, as the rest needs a clan.
  if (!ClanHandler::IsInClan()) return Close();
  auto& groups = GuildModule::Group().listener;
  // Added and updated roles are handled alike: the dialog turns to the role that the event names.
  // A role just added is thus selected at once, and role_ matches the stored record again.
  for (auto* change : {&groups.onGroupRoleAdded, &groups.onGroupRoleUpdate})
    subscriptions_ += change->Subscribe([this](const LocalGroupRole& role) {
      if (role.groupID != GuildModule::GroupID()) return;
      InitData(role.roleId);
      Toast("guild_modify_success");
    });
  confirmPermBtn->onClick.Add([this] { OnConfirmPermClick(); });
  editRoleNameBtn->onClick.Add([this] {
    // The record is read again when the name is confirmed. Powers toggled but not confirmed
    // therefore don't go out with the name, and changes stored in the meantime aren't overwritten.
    // The copy from the tap serves if the record is gone.
    AskForRoleName("edit", [role = role_](const std::string& name) mutable {
      role = GroupDB::GetGroupRole(role.groupID, role.roleId).value_or(role);
      role.roleName = name;
      GuildModule::Group().UpdateGroupRole(role);
    });
  });
  addRoleBtn->onClick.Add([] {
    AskForRoleName("role", [](const std::string& name) {
      GuildModule::Group().AddGroupRole(GuildModule::GroupID(), name);
    });
  });
  // Toggle and power are paired by their place in GetEditablePermissions, here and in SetView, so
  // that list needs an entry for each toggle and a steady order. A toggle changes role_ alone;
  // nothing is sent yet.
  for (size_t i = 0; i < permission.size(); ++i) {
    const int power = GroupRoleUtil::GetEditablePermissions()[i];
    permission[i]->nameText->Set(GroupRoleUtil::GetPermName(power));
    permission[i]->toggleBtn->onChanged.Add(
        [this, power](bool isOn) { GroupRoleUtil::ModifyPermission(role_, power, isOn); });
    permission[i]->descriptionBtn->onClick.Add(
        [power] { EventTipMessage::ShowTipMessage(GroupRoleUtil::GetPermDescription(power)); });
  }
  // The dialog begins with the player's own role.
  InitData(OwnRole());
}

// Replaces role_ by the stored record, and with it whatever was toggled but not sent.
// OnDropdownChanged asks the player first for that reason. An unknown role gives a default record.
void ClanRoleDialog::InitData(int roleId) {
  role_ = GroupDB::GetGroupRole(GuildModule::GroupID(), roleId).value_or(LocalGroupRole());
  SetView();
}

void ClanRoleDialog::SetView() {
  const std::vector<LocalGroupRole> all = ClanHandler::GetGroupRoles();
  const bool isOwner = OwnRole() == GroupRoleType::GroupOwner;
  for (Button* button : {confirmPermBtn.Get(), editRoleNameBtn.Get(), addRoleBtn.Get()})
    button->object->SetActive(isOwner);
  // The count takes in the whole list of roles, not just those that the clan added. With a limit
  // of 10, 9 roles leave the button usable and 10 don't.
  addRoleBtn->interactable = std::ssize(all) < ClanManager::GetConfig()->clanRoleLimit;
  roleDropdown.Show(all, &LocalGroupRole::roleId, [this](ChoiceCell& cell, const LocalGroupRole& role) {
    cell.label->Set(GroupRoleUtil::GetRoleName(role));
    cell.Offer(role.roleId == role_.roleId, [this, role] { OnDropdownChanged(role); });
  });
  // All roles that a clan has added share one.
  tipsText->Set(LanguageHelper::Text(
      fmt::format("clan_role_permission_tips_{}", std::min<int>(role_.roleId, GroupRoleType::GroupCustom))));
  for (size_t i = 0; i < permission.size(); ++i) {
    permission[i]->toggleBtn->isOn =
        GroupRoleUtil::QueryPermission(role_, GroupRoleUtil::GetEditablePermissions()[i]);
    // The leader keeps all powers.
    permission[i]->toggleBtn->interactable =
        role_.notEditable == 0 && role_.roleId != GroupRoleType::GroupOwner;
  }
}

// Only powers are compared, as names are sent by a path of their own. A role that is no longer
// stored counts as unchanged, so it can't hold up a switch or the closing of the dialog.
bool ClanRoleDialog::IsPermissionsChange() const {
  const auto stored = GroupDB::GetGroupRole(role_.groupID, role_.roleId);
  return stored && stored->rolePower != role_.rolePower;
}

// The question may outlive the dialog, so the callback holds a Ref and tests it. The id is enough,
// because InitData reads the record itself. Without a yes, role_ keeps its toggles.
void ClanRoleDialog::OnDropdownChanged(const LocalGroupRole& role) {
  if (!IsPermissionsChange()) return InitData(role.roleId);
  CommonMsgDialog::Ask(LanguageHelper::Text("save_tip"), [self = Ref(this), id = role.roleId] {
    if (self) self->InitData(id);
  });
}

void ClanRoleDialog::OnConfirmPermClick() {
  if (!IsPermissionsChange()) return Toast("no_change");
  GuildModule::Group().UpdateGroupRole(role_);
}

// The callback calls Close, not Dismiss: the powers still differ from the stored ones then, so
// Dismiss would ask again.
void ClanRoleDialog::Dismiss() {
  if (!IsPermissionsChange()) return Close();
  CommonMsgDialog::Ask(LanguageHelper::Text("save_tip"), [self = Ref(this)] {
    if (self) self->Close();
  });
}

// The empty name is tested first, or it would get the message about length. Length is counted in
// characters, not bytes. Names are compared as GetRoleName shows them, and over the whole list, so
// on a rename the role's present name counts as taken too.
bool ClanRoleDialog::CheckRoleName(const std::string& name) {
  const int length = CountCharacters(name);
  const auto isTaken = [&](const LocalGroupRole& role) {
    return GroupRoleUtil::GetRoleName(role).Str() == name;
  };
  if (length == 0)
    Toast("rename_null_error");
  else if (length < kShortestRoleName || length > kLongestRoleName)
    EventTipMessage::ShowTipMessage(RoleNameRule());
  else if (std::ranges::any_of(ClanHandler::GetGroupRoles(), isTaken))
    Toast("rename_exist_error");
  else
    return true;
  return false;
}

// --- One member's role ---

void ClanRoleGrandDialog::ShowStart() {
  if (dialogContext.userID.empty()) return Close();
  currentRoleText->Set(GroupRoleUtil::GetRoleName(
      GroupDB::GetGroupRole(dialogContext.groupID, dialogContext.roleLevel).value_or(LocalGroupRole())));
  confirmBtn->onClick.Add([this] { OnConfirmClick(); });
  cancelBtn->onClick.Add([this] { Close(); });
  // The mark starts on the member's present role, which Mark leaves out of the list. No cell is
  // marked until a tap, and OnConfirmClick takes this state as "nothing chosen".
  Mark(dialogContext.roleLevel);
}

void ClanRoleGrandDialog::Mark(int roleId) {
  markedRole_ = roleId;
  std::vector<LocalGroupRole> offered = ClanHandler::GetGroupRoles();
  // Two roles may drop out: the one the member has, and the owner's unless the player is the
  // owner, since choosing that one hands over the clan.
  std::erase_if(offered, [&](const LocalGroupRole& role) {
    return role.roleId == dialogContext.roleLevel ||
           (role.roleId == GroupRoleType::GroupOwner && OwnRole() != GroupRoleType::GroupOwner);
  });
  roles.Show(offered, &LocalGroupRole::roleId, [this](ChoiceCell& cell, const LocalGroupRole& role) {
    cell.label->Set(GroupRoleUtil::GetRoleName(role));
    cell.Offer(role.roleId == markedRole_, [this, id = role.roleId] { Mark(id); });
  });
}

void ClanRoleGrandDialog::OnConfirmClick() {
  if (markedRole_ == dialogContext.roleLevel) return Toast("no_role_select");
  const LocalUser user = VMTransfer::Transfer(dialogContext);
  // Copies all it needs, because it closes the dialog before using them. The owner's role isn't
  // set like others but leads to ClanTransferDialog, so handing over the clan takes two
  // confirmations.
  const auto grant = [self = Ref(this), member = dialogContext, role = markedRole_, user] {
    if (self) self->Close();
    if (role == GroupRoleType::GroupOwner) return ClanTransferDialog::ShowDialog(member.groupID, user);
    GuildModule::Group().SetGroupMemberInfo(member.groupID, member.userID, role);
  };
  const LocalGroupRole role =
      GroupDB::GetGroupRole(dialogContext.groupID, markedRole_).value_or(LocalGroupRole());
  CommonMsgDialog::Ask(
      LanguageHelper::Format("set_role_context", user.DisplayName(), GroupRoleUtil::GetRoleName(role)), grant,
      {}, "group");
}

// --- A name ---

void EditorNameDialog::ShowStart() {
  titleText->Set(dialogContext.title);
  tipsText->Set(dialogContext.tips);
  inputField->Set(dialogContext.content);
  // Puts the cleaned text back on each change, so the name read at confirmation is what the player
  // sees in the field.
  inputField->onChanged.Add([this](const std::string& typed) { inputField->Set(CleanName(typed, true)); });
  confirmBtn->onClick.Add([this] {
    const std::string name = inputField->text;
    // A refused name leaves the dialog open with its text, ready to be mended. Without a
    // checkName, whatever was typed is accepted.
    if (dialogContext.checkName && !dialogContext.checkName(name)) return;
    // Name and callback are copied before Close, since the field and dialogContext belong to the
    // dialog.
    const auto onConfirm = dialogContext.onConfirmClick;
    Close();
    if (onConfirm) onConfirm(name);
  });
}

}  // namespace game
