// What a player sees who has reached the last level that there is.
#include "game/config/language/LanguageHelper.h"
#include "game/events/CareerMasterModule.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Opens the level window for a player at kLastLevel, where the bar has nothing left to count, and
// checks that the masteries take its place and stay current while it is open.
class HighestLevelTest : public Trader {
 protected:
  HighestLevelTest() : Trader(kLastLevel) {}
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

TEST_F(HighestLevelTest, ItsWindowFollowsTheMasteryOfWhatItShows) {
  // The news goes straight into the module as if it had been pushed, so the server's own record
  // plays no part.
  const auto reach = [](int level) {
    ws::PushCareerMasterInfo news;
    *news.add_careermasterinfos() = ws::CareerMasterInfo({.itemid = kWheat, .itemcnt = 1000, .level = level});
    GameManager::CareerMasterModule().AcceptPushCareerMasterInfoEvent(news);
  };
  reach(1);  // with so many, it comes first
  Tap("levelButton");
  // The window is opened once and stays open. Going up to 2 and back to 1 shows that its label
  // follows each message.
  for (const int level : {2, 1}) {
    reach(level);
    EXPECT_EQ(person.Read("LevelDialog/masteries/0/levelText"), LanguageHelper::Format("level_lv", level));
  }
}

}  // namespace
}  // namespace game
