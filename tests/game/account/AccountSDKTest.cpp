/*
 * Signs players in, binds outside identities to their accounts and deletes accounts, with the
 * game's AccountSDK talking to the real server code in one process. The fixture joins the two
 * through a direct network, so a request runs the server's pages and Await returns the outcome.
 * What the SDK remembers passes through LoginHelper to the stores and the guest's file, and the
 * tests look at both sides. Questions for the player go to an Integrator with a prepared answer,
 * mailed codes are caught by the fixture, and time moves only as far as a test lets the clock
 * sleep where it matters.
 */
#include "game/account/sdk/AccountSDK.h"

#include "engine/core/Cipher.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/protocol/game/common.pb.h"
#include "game/rules/HttpEncoder.h"
#include "server/Accounts.h"
#include "server/DirectNetwork.h"
#include "tests/Await.h"

namespace game {
namespace {

using testing::ElementsAre;

// A game that answers the questions about accounts at once, or never.
struct Integrator : IAccountIntegrator {
  // True agrees, false declines, and an empty value leaves the question open for good.
  std::optional<bool> answer = true;
  int asked = 0;
  void OnAutoLinkUser(const LoginUser&) override {}
  void WaitGuestBindChoose(int, std::function<void()> positive, std::function<void()> negative) override {
    // Counted before the answer, so a question left open counts as well.
    ++asked;
    if (answer) *answer ? positive() : negative();
  }
  void WaitAccountSwitch(int kind, std::function<void()> positive, std::function<void()> negative) override {
    // Both questions share one answer and one count.
    WaitGuestBindChoose(kind, positive, negative);
  }
};

class AccountSDKTest : public testing::Test {
 public:
  AccountSDKTest() {
    realm_.isForDevelopers = true;
    accounts_.AddPages(routes_);
    // Keeps the latest code, which replaces the one before, and counts the mails so that a test
    // can tell whether a request caused one.
    accounts_.onMail = [this](const std::string&, const std::string& code) {
      code_ = code;
      ++mails_;
    };
    // The network works on routes_ itself, so a test that changes its pages changes what the next
    // request gets.
    Network::Use(std::make_unique<server::DirectNetwork>(routes_));
    HttpSettings settings{
        .baseUrl = "http://host", .headers = {{"appid", "7"}}, .encoder = std::make_shared<HttpEncoder>()};
    // Only Google and Facebook have a test user here; a sign-in with another outside identity
    // finds none and fails.
    sdk_.Startup(settings, settings,
                 {.deviceId = "{\"deviceId\":\"1\"}",
                  .testUserInfo = {{AuthType::Google, {.id = "g", .authType = AuthType::Google}},
                                   {AuthType::Facebook, {.id = "f", .authType = AuthType::Facebook}}},
                  .integrator = integrator_});
  }
  ~AccountSDKTest() override {
    // Holds for each test here: the token of whoever is signed in at the end must not have reached
    // the log. With nobody signed in there is nothing to look for.
    EXPECT_FALSE(LoginHelper::GetLoginUserInfo() && log_.Has(LoginHelper::GetLoginUserInfo()->token));
  }
  // Another start of the game on the same device.
  void ForgetUser() {
    // DeleteUserInfo forgets the user in memory and in the store alike. The text is put back
    // afterwards, so the next reader has to get the user from the store, as after a start.
    const std::string stored = Protected().GetString("UserAuth");
    LoginHelper::DeleteUserInfo();
    Protected().SetString("UserAuth", stored);
  }
  static ProtectedStore& Protected() { return engine::Run::Get<ProtectedStore>(); }

 protected:
  // The order matters: run_ comes first because the stores and the SDK live in it, and realm_
  // comes before accounts_, which is built on it. They are destroyed in reverse, so run_ outlives
  // the others.
  engine::Run run_;
  LogCapture log_;
  server::Realm realm_;
  server::Accounts accounts_{realm_};
  server::Routes routes_;
  std::string code_;
  int mails_ = 0;
  std::shared_ptr<Integrator> integrator_ = std::make_shared<Integrator>();
  AccountSDK& sdk_ = engine::Run::Get<AccountSDK>();
};

TEST_F(AccountSDKTest, LaunchFindsTheStoredUserThenTheGuestThenMakesOne) {
  const LoginUser made = Await(sdk_.LaunchLogin());
  ASSERT_TRUE(made);
  // Owner gives the number of the user a token belongs to, and 0 for a token it does not know.
  EXPECT_EQ(accounts_.Owner(made->token), made->userId);
  EXPECT_EQ(accounts_.Owner("guess"), 0);
  EXPECT_EQ(LoginHelper::GetUserId(), std::to_string(made->userId));

  const std::string guestFile =
      Files::Read(Files::DataFolder() + "/LoginUserInfo/UserInfo_Guest").value_or("");
  EXPECT_FALSE(guestFile.empty());
  // The file holds the token only in sealed form, so its plain letters must not be found.
  EXPECT_EQ(guestFile.find(made->token), guestFile.npos);

  // Each launch that still succeeds below has therefore found its user on the device.
  routes_.pages.clear();  // from here on the server answers nothing
  ForgetUser();
  // GetUserId does not look into the store: until a launch has loaded the user there is no number.
  EXPECT_EQ(LoginHelper::GetUserId(), "");
  EXPECT_EQ(Await(sdk_.LaunchLogin())->token, made->token);
  // Signing out removes the stored user but leaves the guest's file, from which the next launch
  // takes the same token.
  sdk_.Logout();
  EXPECT_FALSE(LoginHelper::GetLoginUserInfo());
  EXPECT_EQ(Await(sdk_.LaunchLogin())->token, made->token);
  sdk_.Logout();
  // With the guest's file gone too, only registering is left, and that needs the server.
  LoginHelper::DeleteGuestUserInfo();
  EXPECT_THROW(Await(sdk_.LaunchLogin()), Core::WebRequestError);
}

TEST_F(AccountSDKTest, TheGuestIsFoundWhateverItsFileBeginsWith) {
  const LoginUser guest = Await(sdk_.LaunchLogin());
  // Sealing gives different bytes each time, so it is repeated until the result happens to begin
  // like JSON. The first letter then cannot tell a sealed file from a plain one, and the reader
  // must cope with both.
  std::string sealed;
  while (!sealed.starts_with('{')) sealed = Seal(guest->Json(), Protected().GetString("GuestKey"));
  for (const std::string& file : {sealed, guest->Json()}) {
    Files::Write(Files::DataFolder() + "/LoginUserInfo/UserInfo_Guest", file);
    ASSERT_TRUE(LoginHelper::GetGuestUserInfo());
    EXPECT_EQ(LoginHelper::GetGuestUserInfo()->token, guest->token);
  }
}

TEST_F(AccountSDKTest, RefusedGuestIsNobody) {
  // The request itself succeeds with 200, and the refusal is the code within the encoded body. So
  // the launch ends with no user, while a server that does not answer makes it throw.
  routes_.pages["/passport/guest/register"] = [](const server::Request&) {
    return server::Reply{200, *HttpEncoder().Encode(R"({"code":500,"msg":"full"})")};
  };
  EXPECT_EQ(Await(sdk_.LaunchLogin()), nullptr);
  EXPECT_TRUE(log_.Has("guest register fail ===> code : 500 msg : full"));
  EXPECT_FALSE(Await(sdk_.Login(AuthType::Guest)).successful);
}

TEST_F(AccountSDKTest, OutsideIdentityJoinsTheGuestOrGetsItsOwnAccount) {
  const LoginUser guest = Await(sdk_.LaunchLogin());
  // The guest agrees to be joined, so Google becomes a second way into the same account and the
  // number stays.
  const LoginResult joined = Await(sdk_.Login(AuthType::Google));
  EXPECT_TRUE(joined.successful);
  EXPECT_EQ(joined.userInfo->userId, guest->userId);
  EXPECT_EQ(joined.userInfo->authType, AuthType::Google);
  EXPECT_THAT(joined.userInfo->login_auth_types, ElementsAre(AuthType::Guest, AuthType::Google));
  EXPECT_TRUE(LoginHelper::IsLogin(AuthType::Google));
  // The guest's own file still names the guest's way in, although the signed-in user now counts as
  // Google's.
  EXPECT_EQ(LoginHelper::GetGuestUserInfo()->authType, AuthType::Guest);

  // Declining gives the identity an account of its own, which makes two questions so far.
  integrator_->answer = false;
  const LoginResult separate = Await(sdk_.Login(AuthType::Facebook));
  EXPECT_TRUE(separate.successful);
  EXPECT_NE(separate.userInfo->userId, guest->userId);
  EXPECT_EQ(integrator_->asked, 2);

  // An identity that already has an account leads straight to it, so the count stays at 2.
  EXPECT_EQ(Await(sdk_.Login(AuthType::Google)).userInfo->userId, guest->userId);
  EXPECT_EQ(integrator_->asked, 2);

  // A kind without a test user fails with -1 in the result, while a number that is no kind at all
  // throws.
  const LoginResult none = Await(sdk_.Login(AuthType::AppleId));
  EXPECT_FALSE(none.successful);
  EXPECT_EQ(none.code, -1);
  EXPECT_THROW(Await(sdk_.Login(17)), std::invalid_argument);
}

TEST_F(AccountSDKTest, BindingAnIdentityOfAnotherAccountAsksWhetherToChange) {
  const LoginUser owner = Await(sdk_.LaunchLogin());
  EXPECT_TRUE(Await(sdk_.BindPlatform(AuthType::Google, owner)).isBind);
  // Signing in as a guest gives a second account here. The rest needs two different ones, hence
  // the ASSERT.
  const LoginUser other = Await(sdk_.Login(AuthType::Guest)).userInfo;
  ASSERT_NE(other->userId, owner->userId);

  integrator_->answer = false;
  const BindResult stay = Await(sdk_.BindPlatform(AuthType::Google, other));
  EXPECT_FALSE(stay.isBind);
  // The result names the account the identity belongs to even when the player stays, and the
  // signed-in user is left as it was.
  EXPECT_EQ(stay.userInfo->userId, owner->userId);
  EXPECT_EQ(LoginHelper::GetLoginUserInfo(), other);

  integrator_->answer = true;
  EXPECT_TRUE(Await(sdk_.BindPlatform(AuthType::Google, other)).isBind);
  EXPECT_EQ(LoginHelper::GetLoginUserInfo()->userId, owner->userId);
  // The stored user names the type of a linked account, and can be read as any other user.
  EXPECT_TRUE(Protected()
                  .GetString("UserAuth")
                  .starts_with(R"({"$type":"velq.Framework.Account.Core.Defines.BindUserInfo","userId":)"));
  // Forces the next line to read the text checked above, not the user in memory.
  ForgetUser();
  EXPECT_EQ(LoginHelper::GetLoginUserInfo()->userId, owner->userId);
}

TEST_F(AccountSDKTest, TheAutomaticLinkRemembersWhoseIdentityItIs) {
  const LoginUser owner = Await(sdk_.LaunchLogin());
  EXPECT_TRUE(Await(sdk_.BindPlatform(AuthType::Google, owner)).isBind);
  const LoginUser guest = Await(sdk_.Login(AuthType::Guest)).userInfo;
  ASSERT_NE(guest->userId, owner->userId);
  EXPECT_FALSE(LoginHelper::LinkUser());
  // Gives Await a task with a result to wait for; true means no more than that AutoLink has come
  // to its end.
  const auto link = [](AccountSDK& sdk) -> Task<bool> {
    co_await sdk.AutoLink();
    co_return true;
  };
  EXPECT_TRUE(Await(link(sdk_)));
  // The link is remembered apart from the signed-in user: it names the owner of the Google
  // identity while the guest stays signed in.
  ASSERT_TRUE(LoginHelper::LinkUser());
  EXPECT_EQ(LoginHelper::LinkUser()->userId, owner->userId);
  EXPECT_EQ(LoginHelper::GetLoginUserInfo(), guest);  // the game takes the account over, not the link
}

TEST_F(AccountSDKTest, AnAddressIsProvedByTheCodeSentThere) {
  // Something must stand on both sides of the @, and no space within; "a@b" is enough.
  for (const char* address : {"", "anna", "anna@", "@example.org", "anna @example.org"})
    EXPECT_FALSE(Await(sdk_.EmailLogin(address)).Successful()) << address;
  EXPECT_TRUE(Await(sdk_.EmailLogin("a@b")).Successful());
  // One wrong code does not use up the right one, which still works in the next line, even with a
  // space in front.
  EXPECT_FALSE(Await(sdk_.EmailLogin("a@b", "wrong")).successful);
  const LoginResult result = Await(sdk_.EmailLogin("a@b", " " + code_));
  EXPECT_TRUE(result.successful);
  EXPECT_EQ(result.userInfo->authType, AuthType::Email);
  EXPECT_FALSE(Await(sdk_.EmailLogin("a@b", code_)).successful) << "once";
}

TEST_F(AccountSDKTest, WhoeverAsksForCodesNeitherFloodsAnAddressNorKeepsItsOwnerOut) {
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  std::string owners;
  // For an hour someone asks for a code each minute and then tries a wrong one, the number of the
  // minute.
  for (int minute = 0; minute < 60; ++minute) {
    const int before = mails_;
    EXPECT_EQ(Await(sdk_.EmailLogin("a@b")).Successful(), mails_ > before) << "it says what it did";
    EXPECT_FALSE(Await(sdk_.EmailLogin("a@b", std::to_string(minute))).successful);
    // The code that the owner holds from the middle of that hour.
    if (minute == 30) owners = code_;
    clock.Sleep(60);
  }
  // Most of the 60 requests must have sent nothing, and the check above makes each of those report
  // failure.
  EXPECT_LT(mails_, 15);
  // Thirty rounds of 60 seconds, 1800 in all, have passed since the owner got this code. Neither
  // the later requests nor the wrong tries may have spoiled it.
  EXPECT_TRUE(Await(sdk_.EmailLogin("a@b", owners)).successful);

  EXPECT_TRUE(Await(sdk_.EmailLogin("a@b")).Successful());
  // One second more than an hour, after which a code no longer counts.
  clock.Sleep(3601);
  EXPECT_FALSE(Await(sdk_.EmailLogin("a@b", code_)).successful) << "it is over";
}

TEST_F(AccountSDKTest, TokensEndButNobodyWithoutAnotherWayInLosesTheirIsland) {
  engine::Clock& clock = engine::Run::Get<engine::Clock>();
  const LoginUser guest = Await(sdk_.LaunchLogin());
  server::Player& player = realm_.GetPlayer(guest->userId);
  // Changes to the accounts run within the realm's Do, so the result is carried out through a
  // variable.
  const auto signOut = [&] {
    bool isDone = false;
    realm_.Do([&] { isDone = accounts_.SignOutEverywhere(player); });
    return isDone;
  };
  // After 400 days without use the guest's token still counts, and signing out is refused, because
  // this token is the only way to the island.
  clock.Sleep(400 * 86'400);
  EXPECT_FALSE(signOut());
  EXPECT_EQ(accounts_.Owner(guest->token), guest->userId);

  // From here on there is another way in, so the token may end and the player may be signed out.
  EXPECT_TRUE(Await(sdk_.BindPlatform(AuthType::Google, guest)).isBind);
  // Asking for the owner each day counts as use, which keeps the token alive for all 50 days.
  for (int i = 0; i < 50; ++i) {
    clock.Sleep(86'400);
    EXPECT_EQ(accounts_.Owner(guest->token), guest->userId) << "it is in use";
    EXPECT_TRUE(Await(sdk_.Login(AuthType::Google)).successful);
  }
  const std::string latest = LoginHelper::GetLoginUserInfo()->token;
  // Left unused for 200 days, a token of an account with another way in belongs to nobody.
  clock.Sleep(200 * 86'400);
  EXPECT_EQ(accounts_.Owner(latest), 0);
  const std::string next = Await(sdk_.Login(AuthType::Google)).userInfo->token;
  // Signing out ends even a fresh token at once, but the identity still leads to the same account.
  EXPECT_TRUE(signOut());
  EXPECT_EQ(accounts_.Owner(next), 0);
  EXPECT_EQ(Await(sdk_.Login(AuthType::Google)).userInfo->userId, guest->userId);
}

TEST_F(AccountSDKTest, DeletedAccountIsGoneHereAndThere) {
  const LoginUser first = Await(sdk_.LaunchLogin());
  EXPECT_TRUE(Await(sdk_.BindPlatform(AuthType::Facebook, first)).isBind);
  server::Player& player = realm_.GetPlayer(first->userId);
  // Gives the player something on the server that the deletion has to clear; a cleared message
  // reads 0 again.
  realm_.Do([&] { player.Edit<ws::CommonItem>().set_itemid(7); });
  EXPECT_TRUE(Await(sdk_.AccountDelete()).Successful());
  EXPECT_EQ(player.Get<ws::CommonItem>().itemid(), 0);
  EXPECT_FALSE(LoginHelper::GetLoginUserInfo());
  // The guest's file must go as well, or the next launch would sign in with the deleted account.
  EXPECT_FALSE(LoginHelper::GetGuestUserInfo());
  EXPECT_EQ(accounts_.Owner(first->token), 0);
}

TEST_F(AccountSDKTest, ADamagedUserIsNobodyAndAnOldOneMovesToTheProtectedStore) {
  // The user in memory is dropped first, since otherwise it would answer instead of the text under
  // test.
  const auto stored = [&](const char* json) {
    LoginHelper::DeleteUserInfo();
    Protected().SetString("UserAuth", json);
    return LoginHelper::GetLoginUserInfo();
  };
  // Without a type the user counts as a guest. A number of 0, damaged text or a missing token each
  // make it nobody.
  EXPECT_EQ(stored(R"({"userId":7,"token":"secret"})")->authType, AuthType::Guest);
  EXPECT_EQ(stored(R"({"userId":0})"), nullptr);
  LoginHelper::DeleteUserInfo();
  // Nobody was signed in, so deleting the user has left the stored text alone.
  EXPECT_EQ(Protected().GetString("UserAuth"), R"({"userId":0})");
  EXPECT_EQ(stored("damaged"), nullptr);
  EXPECT_EQ(stored(R"({"userId":7})"), nullptr);

  // An older version has left the user where any program can read it.
  Protected().Delete("UserAuth");
  auto& plain = engine::Run::Get<SettingsStore>();
  plain.SetString("UserAuth", R"({"userId":9,"token":"secret"})");
  ASSERT_EQ(LoginHelper::GetLoginUserInfo()->userId, 9);
  // Reading falls back to the open settings; saving writes the user to the protected store and
  // leaves no copy behind.
  LoginHelper::SaveUserInfo(LoginHelper::GetLoginUserInfo());
  EXPECT_FALSE(plain.Has("UserAuth"));
  EXPECT_TRUE(Protected().Has("UserAuth"));
}

TEST(TestUsersTest, AreReadByTheirKinds) {
  engine::Run run;
  const std::string file = Files::DataFolder() + "/me.json";
  // The list is sorted by authType, where 2 is Google, so the order in the file does not matter.
  Files::Write(file, R"([{"authType": 2, "id": "g"}, {"authType": 1, "id": "f"}])");
  TestUsers users;
  users.Read(file);
  EXPECT_EQ(users.byKind.at(AuthType::Google).id, "g");
  // Damaged text and a missing file both throw, so a wrong file is not taken for an empty list.
  Files::Write(file, "[{");
  EXPECT_THROW(users.Read(file), std::runtime_error);
  EXPECT_THROW(users.Read(file + "!"), std::runtime_error);
}

}  // namespace
}  // namespace game
