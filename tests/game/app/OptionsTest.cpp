#include "game/app/Options.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// The files of a sign-in are found by the server's address.
TEST(OptionsTest, AServerHasOneAddress) {
  for (const char* given : {"http://farm:8470", "http://farm:8470/"}) {
    Options options;
    EXPECT_EQ(options.Read({"--server", given}), "");
    EXPECT_EQ(options.server, "http://farm:8470");
  }
  for (const char* wrong : {"", "http://", "farm:8470", "ws://farm:8470"})
    EXPECT_NE(Options().Read({"--server", wrong}), "") << wrong;
}

}  // namespace
}  // namespace game
