// Days on the island, four visits each, by somebody who does what the game points at and farms in between.
// The first two are played with every run; MONTH=30 build/debug/tests --gtest_filter='MonthTest*' plays a
// month and tells how far the settler has come each day, and DIARY=FILE keeps what they did.
#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/Random.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "tests/game/app/Settler.h"

namespace game {
namespace {

constexpr double kVisit = 600;                     // seconds
constexpr double kUntilTheNext[] = {4, 4, 4, 12};  // hours, from one visit's beginning to the next

class MonthTest : public testing::Test, protected Settler {
 protected:
  MonthTest() { engine::Run::Get<Random>().seed(1); }
  ~MonthTest() override {
    if (const char* file = std::getenv("DIARY")) std::ofstream(file) << Diary();
  }
};

TEST_F(MonthTest, BothSidesAgreeAfterEveryVisit) {
  const char* asked = std::getenv("MONTH");
  const int days = asked ? std::atoi(asked) : 2;
  ASSERT_NO_FATAL_FAILURE(Arrive());
  for (int day = 1; day <= days; ++day) {
    for (const double hours : kUntilTheNext) {
      Visit(kVisit);
      // Each side counts its own seconds: one may hear of a raccoon's end a moment before the other.
      test.PlayUntil([this] { return Differences().empty(); }, 5);
      ASSERT_EQ(Differences(), "") << "on day " << day;
      ASSERT_NO_FATAL_FAILURE(Return(hours * 3600 - kVisit));
    }
    if (asked)
      fmt::print("day {}: level {}, {} coins, {} windows seen\n", day, GameManager::PlayerData().Level(),
                 GameManager::PlayerData().GetItemNum(kCoinKey), Seen().size());
  }
  EXPECT_GE(GameManager::PlayerData().Level(), 5);
}

}  // namespace
}  // namespace game
