#include "game/account/login/SupportSettingDialog.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/ConfigManager.h"
#include "game/shop/rating/EvaluateDialog.h"

namespace game {

VIEW(SupportSettingDialog, UI::Dialog)

void SupportSettingDialog::ShowStart() {
  termsBtn->onClick.Add([] { Run::Get<Window>().OpenPage(ConfigManager::SupportTermsPage()); });
  privacyBtn->onClick.Add([] { Run::Get<Window>().OpenPage(ConfigManager::SupportPrivacyPage()); });
  contactBtn->onClick.Add([] { FeedbackDialog::ShowDialog(ws::Feedback); });
}

}  // namespace game
