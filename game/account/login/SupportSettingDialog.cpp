#include "game/account/login/SupportSettingDialog.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/ConfigManager.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(SupportSettingDialog, UI::Dialog, "Setting/SupportSettingDialog")

void SupportSettingDialog::ShowDialog() { GameManager::UIModule().ShowDialog<SupportSettingDialog>(); }

void SupportSettingDialog::ShowStart() {
  Dialog::ShowStart();
  termsBtn->onClick.Add([] { Run::Get<Window>().OpenPage(ConfigManager::TermsPage()); });
  privacyBtn->onClick.Add([] { Run::Get<Window>().OpenPage(ConfigManager::PrivacyPage()); });
  closeBtn->onClick.Add([this] { Close(); });
}

}  // namespace game
