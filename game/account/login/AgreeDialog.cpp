/*
 * Shows the terms and the privacy policy as links and waits for an answer. Consent closes the
 * window, starts the sign-in and has the splash panel watch the start; the close button opens the
 * question about quitting instead.
 */
#include "game/account/login/AgreeDialog.h"

#include "engine/core/Run.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(AgreeDialog, UI::Dialog)

namespace {

// The page goes between the quotes as it is, so it must hold no quote itself.
Phrase Link(const std::string& page, Phrase text) {
  return Phrase::Markup(fmt::format(R"(<link="{}">)", page)) + std::move(text) + Phrase::Markup("</link>");
}

}  // namespace

void AgreeDialog::ShowStart() {
  title->text = LanguageHelper::LocalText("login_tos_title");
  // The two gaps in the phrase stay empty, because service and policy show the documents as links
  // of their own.
  policyAll->text = LanguageHelper::LocalFormat("login_tos_content", "", "");
  service->text = Link(ConfigManager::TermsPage(), LanguageHelper::LocalText("login_tos_title"));
  policy->text = Link(ConfigManager::PrivacyPage(), LanguageHelper::LocalText("login_pp_title"));
  confirmButton->text = LanguageHelper::LocalText("agree");
  confirmButton->onClick.Add([this] {
    Close();
    Run::Get<GameManager>().SignIn({});
    Run::Get<SplashPanel>().WatchStart();
  });
  closeButton->onClick.Add(QuitGameDialog::ShowDialog);
}

}  // namespace game
