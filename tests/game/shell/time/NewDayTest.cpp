// What counts by the day is today's, also for players whose device has slept over midnight while yesterday's
// answers were on their way.
#include "game/net/Underway.h"
#include "game/rules/GameModuleId.h"
#include "server/features/PlayData.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class NewDayTest : public testing::Test, protected Farm {
 protected:
  NewDayTest() : Farm(NewDevice{.starts = false}) {}
};

TEST_F(NewDayTest, WhatIsUnderWayAtMidnightIsAskedForAgain) {
  test.SignUp(12);
  test.server.realm.Do(
      [&] { server::SetPlayValue(ServerPlayer(), int(GameModuleId::Mushroom), "RewardCount", "5"); });
  test.web.faults.delay = 0.5;
  test.game.Start();
  // The mushrooms' values are the last that a sign-in asks for.
  ASSERT_TRUE(test.PlayUntil([] { return Underway::Has("gameplay.data.find"); }));
  test.Play(0.2);
  test.clock.Step(4 * 3600);
  test.Play(10);
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
