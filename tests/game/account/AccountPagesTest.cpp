// The e-mail address that leads back to an island, and the switches for notifications.
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/sdk/MMOPlayerPrefs.h"
#include "game/config/language/LanguageManager.h"
#include "game/devtools/AccountExample.h"
#include "game/shell/PlatformAPI.h"
#include "server/features/Notifications.h"
#include "tests/game/account/Phone.h"

namespace game {
namespace {

class AccountPagesTest : public Phone {
 protected:
  // Presses the send button and takes the code from the mail file in the test's folder: the last
  // word of its first line. With "code 123456" there, the line ends at 11 and the last space is at
  // 4, so six letters from 5 are the code. Without a file, or with an empty one, the answer is "".
  std::string AskForCode(Start& start, const std::string& address) {
    EXPECT_TRUE(start.player.Type("EmailDialog/address", address));
    start.Open("EmailDialog/sendButton");
    const std::string mails = Files::Read(folder_ + "/mail.txt").value_or("");
    const size_t end = mails.find('\n');
    return mails.empty() ? "" : mails.substr(mails.rfind(' ', end) + 1, end - mails.rfind(' ', end) - 1);
  }
  static void TypeCode(Start& start, const std::string& code) {
    EXPECT_TRUE(start.player.Type("EmailDialog/code", code));
    start.Open("EmailDialog/confirmButton");
  }
  // Each caller starts as a new guest with an account of its own, and ends at the open e-mail
  // dialog.
  static void OpenEmail(Start& start) {
    start.SignInForTheFirstTime();
    start.OpenAccount();
    Album::Add("account");
    start.Open("BindAccountDialog/bindVelqButton");
  }
};

TEST_F(AccountPagesTest, AnAddressLeadsToTheSameIslandFromAnotherDevice) {
  int first = 0;
  {
    // The block ends the first game and its server before their files are taken away below.
    Start start(folder_);
    OpenEmail(start);
    first = Start::UserId();
    // The refused address has caused no mail, so there is no code to read.
    EXPECT_EQ(AskForCode(start, "ada"), "");
    EXPECT_EQ(start.player.Read("EmailDialog/status"), "That is no e-mail address.");
    const std::string code = AskForCode(start, "@example.org");
    Album::Add("e-mail");
    TypeCode(start, "000000");
    EXPECT_THAT(start.player.Read("EmailDialog/status"), testing::HasSubstr("not the code"));
    // Asking again at once brings no new code but points to the last one, which the next step then
    // uses. The wrong code before has not spoiled it either.
    start.Open("EmailDialog/sendButton");
    EXPECT_THAT(start.player.Read("EmailDialog/status"), testing::HasSubstr("Use the last one"));
    TypeCode(start, code);
    EXPECT_TRUE(start.player.Sees("BindAccountDialog/successObj"));
    using std::filesystem::perms;
    // The file holds codes that open accounts, so nobody but its owner may read or write it.
    EXPECT_EQ(std::filesystem::status(folder_ + "/mail.txt").permissions(),
              perms::owner_read | perms::owner_write);
  }
  // Another device: only the server's file is left of the first one's folder.
  for (const auto& file : std::filesystem::directory_iterator(folder_)) {
    // The beginning of the name is compared, so files that SQLite may keep beside the database,
    // such as server.db-wal, stay too.
    if (!file.path().filename().string().starts_with("server.db")) std::filesystem::remove_all(file);
  }
  Start other(folder_);
  OpenEmail(other);
  // The second device has begun with a guest of its own; only then does the last check prove that
  // the address changed the account.
  EXPECT_NE(Start::UserId(), first);
  // Capitals and the space at the end make no difference: this is the address bound above.
  TypeCode(other, AskForCode(other, "Ada@Example.org "));
  // The address belongs to another account, so the game asks before it leaves the new guest for
  // that one.
  other.Open("ChoiceDialog/sureButton");
  ASSERT_TRUE(other.IsHome());
  EXPECT_EQ(other.game.MyUserId(), std::to_string(first));
}

TEST_F(AccountPagesTest, WhoeverWasSignedOutEverywhereComesBackByTheirAddress) {
  Start start(folder_);
  OpenEmail(start);
  const int first = Start::UserId();
  TypeCode(start, AskForCode(start, "ada@example.org"));
  // The sign-out succeeds because the bound address is another way in; a mere guest would be
  // refused.
  start.server.realm.Do(
      [&] { EXPECT_TRUE(start.server.accounts.SignOutEverywhere(start.server.realm.GetPlayer(first))); });
  ASSERT_TRUE(start.player.WaitFor("ReConnectDialog"));
  start.Open("ReConnectDialog/confirmButton");
  ASSERT_TRUE(start.player.WaitFor("SplashView/guestLoginButton"));
  start.Open("SplashView/guestLoginButton");
  ASSERT_TRUE(start.IsHome());
  // The guest button leads to a new account, as the old one was signed out. The address has to
  // bring the first one back.
  EXPECT_NE(Start::UserId(), first);
  start.OpenAccount();
  start.Open("BindAccountDialog/bindVelqButton");
  TypeCode(start, AskForCode(start, "ada@example.org"));
  start.Open("ChoiceDialog/sureButton");
  ASSERT_TRUE(start.IsHome());
  EXPECT_EQ(Start::UserId(), first);
}

TEST_F(AccountPagesTest, TheServerKeepsTheSwitchesAndADeviceMayForbidThemAll) {
  // Reads the player's record on the server and returns a copy, so each call shows the state at
  // that moment.
  const auto wishes = [](Start& start) {
    return start.server.realm.GetPlayer(Start::UserId()).Get<server::NotificationWishes>();
  };
  const auto open = [](Start& start) {
    start.OpenSettings();
    Album::Add("settings");
    start.Open("SettingDialog/notificationBtn");
  };
  {
    // Here the device has no way to deliver notifications, which the dialog says, yet the switch
    // is still stored on the server.
    Start start(folder_);
    start.SignInForTheFirstTime();
    open(start);
    start.Open("kind3/onOff");
    Album::Add("notifications");
    EXPECT_TRUE(start.player.Sees("SystemNotificationDialog/unreachable"));
    EXPECT_THAT(wishes(start).switchedOff, testing::ElementsAre(3));
  }
  // The same folder gives the same player, whose kind 3 is already off.
  Start phone(folder_);
  int prompts = 0;
  // Stands in for the device: it refuses notifications, counts the requests for permission and
  // delivers its token at once.
  engine::Run::Get<PlatformAPI>().notifications = {.isAllowed = false,
                                                   .askPermission = [&] { ++prompts; },
                                                   .fetchToken = [] { PlatformAPI::OnNotifyToken("abc"); }};
  ASSERT_TRUE(phone.IsHome());
  open(phone);
  EXPECT_EQ(wishes(phone).deviceToken, "abc");
  // Only kind 3 was switched off by hand; the other six count as off because the device forbids
  // them.
  EXPECT_EQ(wishes(phone).switchedOff.size(), 7u);
  // The first tap shows no tip, the second one does, and permission is requested once in all.
  // Neither tap may change what the server holds while the device still refuses.
  phone.Open("kind1/onOff");
  EXPECT_FALSE(phone.player.Sees("SystemNotificationTipDialog"));
  phone.Open("kind1/onOff");
  EXPECT_TRUE(phone.player.Sees("SystemNotificationTipDialog"));
  EXPECT_EQ(prompts, 1);
  EXPECT_EQ(wishes(phone).switchedOff.size(), 7u);
}

TEST_F(AccountPagesTest, TheExampleBindsAnAddressAndSignsOut) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  std::string code;
  // The code is caught as the server sends it, so no mail file is needed.
  start.server.accounts.onMail = [&](const std::string&, const std::string& sent) { code = sent; };
  auto* example = engine::Run::Get<Views>().Open<AccountExample>(Canvas::Create("example", 100)->object);
  start.Play(2);  // the clouds part first
  example->ways[0]->onClick.Raise();
  // The same field takes the address first and then the code. The code is there by the second
  // round, because the first press of the button has made the server send it.
  for (const bool isCode : {false, true}) {
    EXPECT_TRUE(start.player.Type("AccountExample/emailField/emailField", isCode ? code : "ada@example.org"));
    start.Open("AccountExample/emailField/okButton");
  }
  EXPECT_TRUE(LoginHelper::IsLogin(AuthType::Email));
  start.Open("AccountExample/logoutButton");
  EXPECT_EQ(example->panel->CurrentStateName(), "Login");
}

TEST(MMOPlayerPrefsTest, KeepThePasswordApart) {
  engine::Run run;
  MMOPlayerPrefs{.email = "ada@example.org", .password = "secret"}.Save();
  EXPECT_TRUE(MMOPlayerPrefs::Load().AccountExists());
  // The settings must be on disk before the search below, which reads the file and not the store.
  engine::Run::Get<SettingsStore>().Save();
  EXPECT_THAT(*Files::Read(Files::DataFolder() + "/settings.json"),
              testing::Not(testing::HasSubstr("secret")));
  MMOPlayerPrefs::Clear();
  EXPECT_FALSE(MMOPlayerPrefs::Load().AccountExists());
}

TEST(DeviceLanguageTest, IsOneThatHasTexts) {
  // Copied into a string, because setenv may invalidate the pointer that getenv returned.
  const std::string before = std::getenv("LC_ALL") ? std::getenv("LC_ALL") : "";
  // Only the language part counts, so zh_TW and zh_CN both give "zh". French has no texts and "C"
  // names no language, so both fall back to "en".
  for (const auto& [locale, language] :
       {std::pair{"fr_FR.UTF-8", "en"}, {"zh_TW.UTF-8", "zh"}, {"zh_CN", "zh"}, {"C", "en"}}) {
    // Each locale gets a Run of its own, so that nothing kept from the one before can answer.
    engine::Run run;
    setenv("LC_ALL", locale, 1);
    EXPECT_EQ(LanguageManager::CurrentLang(), language) << locale;
  }
  setenv("LC_ALL", before.c_str(), 1);
}

}  // namespace
}  // namespace game
