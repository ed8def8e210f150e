/*
 * Wires the three buttons when the dialog is shown. Two open web pages, whose addresses are asked
 * for at the click, and the third opens the feedback dialog.
 */
#include "game/account/login/SupportSettingDialog.h"

#include "game/config/ConfigManager.h"
#include "game/shop/rating/EvaluateDialog.h"
#include "game/ui/general/WebLinks.h"

namespace game {

VIEW(SupportSettingDialog, UI::Dialog)

void SupportSettingDialog::ShowStart() {
  termsBtn->onClick.Add([] { WebLinks::Open(ConfigManager::SupportTermsPage()); });
  privacyBtn->onClick.Add([] { WebLinks::Open(ConfigManager::SupportPrivacyPage()); });
  contactBtn->onClick.Add([] { FeedbackDialog::ShowDialog(ws::Feedback); });
}

}  // namespace game
