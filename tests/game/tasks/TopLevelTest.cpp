// At the last level there is nothing for stars to fill: work pays coins in their place, and the badges show
// them.
#include <gtest/gtest.h>

#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

TEST(TopLevelTest, OrdersAndShipsShowAndPayCoinsAlone) {
  TaskFarm farm(kLastLevel);
  farm.Tap("harborBtn");
  farm.Picture("top-harbor");
  const int coins = farm.Count(kCoinKey), stars = farm.Count(kExpKey);
  farm.Tap("oneStowageButton");
  if (farm.person.Sees("OrderMaterialPopup/buy")) farm.Tap("OrderMaterialPopup/buy");
  farm.test.Play(5);
  EXPECT_GT(farm.Count(kCoinKey), coins);
  EXPECT_EQ(farm.Count(kExpKey), stars);
  EXPECT_EQ(farm.Differences(), "");
}

}  // namespace
}  // namespace game
