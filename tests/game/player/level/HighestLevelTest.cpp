// What a player sees who has reached the last level that there is.
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

class HighestLevelTest : public Trader {
 protected:
  HighestLevelTest() : Trader(30) {}
};

TEST_F(HighestLevelTest, ItsBarIsFullAndItsWindowShowsWhatStillGrows) {
  EXPECT_EQ(person.Read("level/slider"), "Max");
  Tap("levelButton");
  Picture("level-highest");
  EXPECT_EQ(person.Read("LevelDialog/exp"), "Max");
  EXPECT_TRUE(person.Sees("LevelDialog/masteries/0"));
  Tap("LevelDialog/masteries/0/button");
  EXPECT_TRUE(person.Sees("CareerMasterDetailDialog"));
}

}  // namespace
}  // namespace game
