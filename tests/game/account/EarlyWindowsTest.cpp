// The windows that can open before the first sign-in has brought the texts.
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/account/login/AgreeDialog.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/account/login/TopMarkDialog.h"
#include "game/app/ReConnectDialog.h"
#include "game/app/ReLoadingDialog.h"
#include "game/config/language/LanguageManager.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/UIModule.h"
#include "game/ui/dialogs/UpdateVersionDialog.h"

namespace game {
namespace {

TEST(EarlyWindowsTest, ShowWordsAndNoKeys) {
  engine::Run run;
  run.Get<Situation>().isLoading = false;
  // If texts were loaded already, the windows would find their words there and the test would
  // prove nothing.
  ASSERT_TRUE(LanguageManager::LanguageDic().empty());
  // These are opened one after another. ReConnectDialog is handed a key as its content, so it has
  // to turn "connection_content" into words by itself.
  const std::function<void()> windows[] = {
      AgreeDialog::ShowDialog,
      QuitGameDialog::ShowDialog,
      TopMarkDialog::ShowDialog,
      [] { UpdateVersionDialog::ShowDialog(2); },
      [] { UI::Show<ReConnectDialog>({.content = "connection_content"}); },
      [] { UI::Show<ReLoadingDialog>({}); },
  };
  UIModule& ui = GameManager::UIModule();
  int words = 0;
  for (const auto& open : windows) {
    open();
    // The window gets one step of the engine before its words are read.
    run.Get<Engine>().Step(0.1);
    const Object& window = *ui.GetTopDialog()->object;
    // Serves texts and buttons alike, since both have a text. Keys are written with underscores,
    // so one on the screen means that a key was shown instead of words.
    const auto read = [&](const auto* widget) {
      words += !widget->text.empty();
      EXPECT_EQ(widget->text.Str().find('_'), std::string::npos) << window.name << ": " << widget->text.Str();
      return true;
    };
    window.ForEach<Text>(read);
    window.ForEach<Button>(read);
  }
  // Empty widgets pass the check for underscores, so a minimum of filled ones makes sure that
  // there was something to read.
  EXPECT_GE(words, 10);
}

}  // namespace
}  // namespace game
