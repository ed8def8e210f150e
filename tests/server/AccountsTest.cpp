// Requests for accounts, from a program that isn't the game.
#include "server/Accounts.h"

#include <gtest/gtest.h>

#include "engine/core/JsonValue.h"
#include "game/rules/HttpEncoder.h"
#include "server/Calendar.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

class AccountsTest : public testing::Test, protected TestServer {
 protected:
  engine::JsonValue Ask(std::string_view page, const engine::JsonValue& body) {
    const game::HttpEncoder encoder;
    Request request = ParseTarget(page);
    request.body = *encoder.Encode(engine::ToJson(body));
    engine::JsonValue reply;
    EXPECT_EQ(engine::FromJson(*encoder.Decode(server.routes.Answer(request).body), reply), "");
    return reply["data"];
  }
  // Returns the new account's record, or null when the server refused.
  engine::JsonValue SignUp() { return Ask("/passport/guest/register", engine::JsonValue::Object()); }
};

TEST_F(AccountsTest, WhatNobodyEverUsesIsForgotten) {
  const engine::JsonValue used = SignUp(), unused = SignUp();
  {
    const BareLine visit(server.routes, fmt::format("{}?sendID={}&token={}", Server::kGamePath,
                                                    used["userId"].Int(), used["token"].Text()));
    EXPECT_TRUE(visit.IsOpen());
  }
  clock.Sleep(8 * kDay);
  server.Update();
  EXPECT_EQ(server.accounts.Owner(used["token"].Text()), used["userId"].Int());
  EXPECT_EQ(server.accounts.Owner(unused["token"].Text()), 0);
  EXPECT_FALSE(server.realm.HasPlayer(int(unused["userId"].Int())));
}

TEST_F(AccountsTest, NobodyGetsThemWithoutEnd) {
  int made = 0;
  for (int i = 0; i < 200; ++i) made += !SignUp().IsNull();
  EXPECT_GT(made, 10);
  EXPECT_LT(made, 100);
  clock.Sleep(kMinute);
  EXPECT_FALSE(SignUp().IsNull());
}

TEST_F(AccountsTest, AFloodOfCodesKeepsNoOwnerOut) {
  std::map<std::string, std::string> codes;  // by address
  server.accounts.onMail = [&](const std::string& address, const std::string& code) {
    codes[address] = code;
  };
  const auto askForCode = [&](const std::string& address) {
    Ask("/user/verification/code", engine::JsonValue::Object{{"email", address}});
  };
  const engine::JsonValue email = 89;
  askForCode("anna@farm");
  const engine::JsonValue proof =
      Ask("/user/login", engine::JsonValue::Object{{"email", "anna@farm"}, {"code", codes["anna@farm"]}});
  const engine::JsonValue anna = Ask(
      "/passport/third/register",
      engine::JsonValue::Object{{"authType", email}, {"email", "anna@farm"}, {"credential", proof["token"]}});
  ASSERT_FALSE(anna.IsNull());

  codes.clear();
  for (int i = 0; i < 500; ++i) askForCode(fmt::format("{}@elsewhere", i));
  EXPECT_LT(codes.size(), 50u);
  askForCode("anna@farm");
  EXPECT_TRUE(codes.contains("anna@farm"));
}

}  // namespace
}  // namespace server
