// The roles of the own clan: what each may do, and who has which.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/View.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"

namespace game {

// A power that a role has or lacks.
class ClanRolePermEditorItem : public View {
 public:
  Part<Toggle> toggleBtn;
  Part<Text> nameText;
  Part<Button> descriptionBtn;
  FIELDS(toggleBtn, nameText, descriptionBtn)
};

// Everybody can look; only the owner changes anything. Powers that were toggled are sent together.
class ClanRoleDialog : public UI::Dialog {
 public:
  List<ChoiceCell> roleDropdown;
  std::array<Part<ClanRolePermEditorItem>, 4> permission;
  Part<Text> tipsText;
  Part<Button> confirmPermBtn, editRoleNameBtn, addRoleBtn;
  FIELDS(roleDropdown, permission, tipsText, confirmPermBtn, editRoleNameBtn, addRoleBtn)

  void ShowStart() override;
  // It asks before it drops changes.
  void Dismiss() override;

  // Whether a role may be called that. Else a notice says why not.
  static bool CheckRoleName(const std::string& name);

 private:
  void InitData(int roleId);
  void SetView();
  void OnDropdownChanged(const LocalGroupRole& role);
  void OnConfirmPermClick();
  bool IsPermissionsChange() const;

  LocalGroupRole role_;  // with the powers as they are toggled
};

// Gives a member another role.
class ClanRoleGrandDialog : public UI::DialogWith<LocalGroupMember> {
 public:
  Part<Text> currentRoleText;
  List<ChoiceCell> roles;
  Part<Button> confirmBtn, cancelBtn;
  FIELDS(currentRoleText, roles, confirmBtn, cancelBtn)

  void ShowStart() override;

 private:
  void Mark(int roleId);
  void OnConfirmClick();

  int markedRole_ = 0;
};

struct EditorNameContext {
  Phrase title, tips;
  std::string content;
  std::function<bool(const std::string&)> checkName;  // tells the player what is wrong
  std::function<void(const std::string&)> onConfirmClick;
};

// Asks for a name, until it is a good one.
class EditorNameDialog : public UI::DialogWith<EditorNameContext> {
 public:
  Part<Text> titleText, tipsText;
  Part<InputField> inputField;
  Part<Button> confirmBtn;
  FIELDS(titleText, tipsText, inputField, confirmBtn)

  void ShowStart() override;
};

}  // namespace game
