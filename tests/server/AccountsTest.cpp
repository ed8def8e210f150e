// Accounts as somebody asks for them who is no game.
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
  // The account's record; null when it was refused.
  engine::JsonValue SignUp() {
    const game::HttpEncoder encoder;
    Request request = ParseTarget("/passport/guest/register");
    request.body = *encoder.Encode("{}");
    engine::JsonValue reply;
    EXPECT_EQ(engine::FromJson(*encoder.Decode(server.routes.Answer(request).body), reply), "");
    return reply["data"];
  }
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

}  // namespace
}  // namespace server
