// Choosing one badge of many. Locked ones can be looked at, no more.
// Only developers see it, in the social page of ExampleController.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/View.h"
#include "game/guild/bridge/ClanHeadFrame.h"
#include "game/ui/Dialog.h"

namespace game {

struct AvatarItemVM {
  std::string Avatar;  // its address
  bool IsUnlock = false, IsNew = false;
};

struct AvatarPanelVM {
  std::function<std::string()> GetSelectedAvatar;
  std::function<std::vector<AvatarItemVM>()> GetAvatarList;
  std::function<void(const std::string&)> AvatarChangeAction;  // it was confirmed
  std::function<void(const std::string&)> AvatarSelectAction;  // any tap, on locked ones too; may be empty
};

class AvatarPanelItem : public View {
 public:
  Part<Button> cell;
  Part<ClanHeadFrame> avatarImg;
  Part<Object> lockObj, redDot;
  FIELDS(cell, avatarImg, lockObj, redDot)

  void Setup(const AvatarItemVM& badge);
};

class AvatarPanel : public View {
 public:
  Part<ClanHeadFrame> selectedImg;
  List<AvatarPanelItem> avatarItemParent;
  Part<Button> confirmBtn;
  FIELDS(selectedImg, avatarItemParent, confirmBtn)

  // `onChange` is called first when the choice is confirmed.
  void Setup(AvatarPanelVM model, std::function<void()> onChange);
  const std::string& Selected() const { return localSelectedAvatar_; }

 private:
  void ShowSelectedIcon(const std::string& address);
  void SetSelectedAvatar(int index);
  void OnConfirmClick();

  AvatarPanelVM panelVm_;
  std::function<void()> onChangeClick_;
  std::vector<AvatarItemVM> avatarList_;
  std::string localSelectedAvatar_;
};

class ClanAvatarDialog : public UI::DialogWith<AvatarPanelVM> {
 public:
  static void ShowDialog(AvatarPanelVM model) { UI::Show<ClanAvatarDialog>(std::move(model)); }

  Part<AvatarPanel> avatarPanel;
  FIELDS(avatarPanel)

  void ShowStart() override;
};

}  // namespace game
