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

using engine::JsonValue;

class AccountsTest : public testing::Test, protected TestServer {
 protected:
  // The data of the reply, or null when the server refused.
  JsonValue Ask(std::string_view page, const JsonValue& body, const std::string& address = "10.0.0.1") {
    const game::HttpEncoder encoder;
    Request request = ParseTarget(page);
    request.method = "POST";
    request.address = address;
    request.body = *encoder.Encode(engine::ToJson(body));
    JsonValue reply;
    EXPECT_EQ(engine::FromJson(*encoder.Decode(server.routes.Answer(request).body), reply), "");
    code_ = int(reply["code"].Int());
    return reply["data"];
  }
  JsonValue SignUp(const std::string& address = "10.0.0.1") {
    return Ask("/passport/guest/register", JsonValue::Object(), address);
  }
  // Proves the address and asks that page with it.
  JsonValue Prove(std::string_view page, const std::string& email) {
    std::string code;
    server.accounts.onMail = [&](const std::string&, const std::string& sent) { code = sent; };
    Ask("/user/verification/code", JsonValue::Object{{"email", email}});
    const JsonValue proof = Ask("/user/login", JsonValue::Object{{"email", email}, {"code", code}});
    return Ask(page, JsonValue::Object{{"authType", 89}, {"email", email}, {"credential", proof["token"]}});
  }

  int code_ = 0;  // of the last reply
};

TEST_F(AccountsTest, WhatNobodyEverUsesIsForgotten) {
  const JsonValue used = SignUp(), unused = SignUp();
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

TEST_F(AccountsTest, WhoeverTakesAllThatTheyGetLeavesSomeForOthers) {
  int made = 0, mails = 0;
  server.accounts.onMail = [&](const std::string&, const std::string&) { ++mails; };
  const auto askForCode = [&](const std::string& email, const std::string& address) {
    Ask("/user/verification/code", JsonValue::Object{{"email", email}}, address);
    return code_ == 200;
  };
  for (int i = 0; i < 200; ++i) {
    made += !SignUp().IsNull();
    EXPECT_EQ(askForCode(fmt::format("{}@elsewhere", i), "10.0.0.1"), mails > i) << "it says what it did";
  }
  for (const int taken : {made, mails}) {
    EXPECT_GT(taken, 10);
    EXPECT_LT(taken, 50);
  }
  EXPECT_FALSE(SignUp("10.0.0.2").IsNull());
  EXPECT_TRUE(askForCode("anna@farm", "10.0.0.2"));
  clock.Sleep(kMinute);
  EXPECT_FALSE(SignUp().IsNull());
}

TEST_F(AccountsTest, OnlyWhatIsProvedIsBelieved) {
  const JsonValue anna = SignUp();
  const std::string bind = "/passport/third/bind?token=" + anna["token"].Text();
  const JsonValue outside = JsonValue::Object{{"authType", 1}, {"id", "anna"}};
  for (const std::string& page : {bind, std::string("/passport/third/register")}) {
    EXPECT_TRUE(Ask(page, outside).IsNull()) << page;
    EXPECT_EQ(code_, 401);
  }

  // Who had linked one before keeps the island by the token, for good, and can link an address.
  server.realm.isForDevelopers = true;
  EXPECT_FALSE(Ask(bind, outside).IsNull());
  server.realm.isForDevelopers = false;
  EXPECT_TRUE(Ask("/passport/third/login", outside).IsNull());
  clock.Sleep(400 * kDay);
  EXPECT_EQ(server.accounts.Owner(anna["token"].Text()), anna["userId"].Int());
  for (int i = 0; i < 30; ++i) {
    Prove(bind, fmt::format("anna{}@farm", i));
    clock.Sleep(kMinute);
  }
  EXPECT_EQ(code_, 400) << "there is an end to them";
  EXPECT_EQ(Prove("/passport/third/login", "anna0@farm")["userId"].Int(), anna["userId"].Int());
}

}  // namespace
}  // namespace server
