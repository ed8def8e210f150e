/*
 * Shows a list of badges, previews the one tapped and hands it over on confirmation. All data and
 * effects come through the callbacks of AvatarPanelVM, so the panel itself stores nothing beyond
 * the choice on screen. Setup takes the current badge, sorts and fills the list; taps change only
 * the local choice until OnConfirmClick passes it on. ClanAvatarDialog wraps the panel and closes
 * on confirmation.
 */
#include "game/guild/page/AvatarPanel.h"

#include "engine/core/Numbers.h"
#include "game/social/SocialViews.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(AvatarPanelItem, View)
VIEW(AvatarPanel, View)
VIEW(ClanAvatarDialog, UI::Dialog)

namespace {

// The badges that come with the game stand by their numbers, all others before them.
int64_t GetSortId(const std::string& address) {
  if (!address.starts_with("local://")) return 0;
  const size_t digits = address.find_last_not_of("0123456789") + 1;
  return ParseNumber<int64_t>(address.substr(digits)).value_or(0);
}

}  // namespace

void AvatarPanelItem::Setup(const AvatarItemVM& badge) {
  avatarImg->Setup(badge.Avatar);
  lockObj->SetActive(!badge.IsUnlock);
  redDot->SetActive(badge.IsNew);
}

void AvatarPanel::Setup(AvatarPanelVM model, std::function<void()> onChange) {
  panelVm_ = std::move(model);
  onChangeClick_ = std::move(onChange);
  // Set replaces the former handler where Add would pile them up, so Setup may be called again.
  confirmBtn->onClick.Set([this] { OnConfirmClick(); });
  // Has to come before the sorting, which reads localSelectedAvatar_.
  ShowSelectedIcon(panelVm_.GetSelectedAvatar ? panelVm_.GetSelectedAvatar() : "");
  avatarList_ = panelVm_.GetAvatarList ? panelVm_.GetAvatarList() : std::vector<AvatarItemVM>();
  std::ranges::stable_sort(avatarList_, {}, [this](const AvatarItemVM& badge) {
    return badge.Avatar == localSelectedAvatar_ ? -1 : GetSortId(badge.Avatar);
  });
  avatarItemParent->Show(int(avatarList_.size()), [this](int index, Object& cell) {
    auto& item = *cell.Get<AvatarPanelItem>();
    item.Setup(avatarList_[size_t(index)]);
    // The index stays valid because avatarList_ isn't sorted or resized after this.
    item.cell->onClick.Set([this, index] { SetSelectedAvatar(index); });
  });
}

void AvatarPanel::ShowSelectedIcon(const std::string& address) {
  localSelectedAvatar_ = address;
  selectedImg->Setup(address);
}

void AvatarPanel::SetSelectedAvatar(int index) {
  AvatarItemVM& badge = avatarList_[size_t(index)];
  if (panelVm_.AvatarSelectAction) panelVm_.AvatarSelectAction(badge.Avatar);
  if (badge.IsUnlock)
    ShowSelectedIcon(badge.Avatar);
  else
    Toast("badge_lock_tip");
  // The mark goes at the first tap, even on a locked badge, and the list is redrawn only if there
  // was one.
  if (std::exchange(badge.IsNew, false)) avatarItemParent->Refresh();
}

void AvatarPanel::OnConfirmClick() {
  // Both are copied first because onChangeClick_ may close the dialog that owns this panel. After
  // that call no member may be used.
  const auto change = panelVm_.AvatarChangeAction;
  const std::string chosen = localSelectedAvatar_;
  if (onChangeClick_) onChangeClick_();
  if (change) change(chosen);
}

void ClanAvatarDialog::ShowStart() {
  avatarPanel->Setup(dialogContext, [this] { Close(); });
}

}  // namespace game
