/*
 * Goes through the developer's dialog as a person would: one button walks through the servers,
 * another part signs in under a typed user id, and confirming stores the address and closes the
 * dialog.
 */
#include "game/app/ReLoginDialog.h"

#include "game/config/ConfigManager.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

TEST(ReLoginDialogTest, ADeveloperGoesToAnotherServerAsSomebodyElse) {
  TestGame test;
  ConfigManager::CurrentConfig().ipWsUrl = "ws://127.0.0.1:1/nowhere";
  Person player([&](double) { test.Frame(); });
  ReLoginDialog::ShowDialog();
  player.Wait(0.5);

  // The order matters, as one tap moves on by one server: three taps end at Official, whose
  // address must be the one stored at the end.
  for (const ConfigType type : {ConfigType::Test, ConfigType::PreRelease, ConfigType::Official}) {
    ASSERT_TRUE(player.Tap("ReLoginDialog/changeAllConfig"));
    player.Wait(0.5);
    EXPECT_EQ(player.Read("ReLoginDialog/ipText"), ConfigManager::GetEnvByType(type).ipWsUrl);
  }

  ASSERT_TRUE(player.Tap("ReLoginDialog/showChangeLogin"));
  player.Wait(0.5);
  ASSERT_TRUE(player.Type("ReLoginDialog/userIdInput", "100777"));
  // The new id holds from this tap on, before the dialog is confirmed.
  ASSERT_TRUE(player.Tap("ReLoginDialog/changeLoginAccount"));
  EXPECT_EQ(LoginHelper::GetUserId(), "100777");

  ASSERT_TRUE(player.Tap("ReLoginDialog/confirmButton"));
  EXPECT_EQ(engine::Run::Get<SettingsStore>().GetString("IpWsUrl"),
            ConfigManager::GetEnvByType(ConfigType::Official).ipWsUrl);
  EXPECT_FALSE(player.Sees("ReLoginDialog"));
}

}  // namespace
}  // namespace game
