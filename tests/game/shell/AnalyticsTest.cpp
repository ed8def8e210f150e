/*
 * Checks the analytics through the log, where each event sent appears as a line with a fixed arrow
 * in front. One test compares the text of events with the player's values, the other lets the
 * engine run on after a burst of errors and counts the reports that come of it. The server's time
 * is set beforehand, as it becomes part of the text.
 */
#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/player/NewPlayerData.h"
#include "game/shell/ExceptionHandler.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/MonoSingleton.h"
#include "game/shell/time/ServerTimeManager.h"

namespace game {
namespace {

class AnalyticsTest : public testing::Test {
 protected:
  AnalyticsTest() { run.Get<ServerTimeManager>().SetTimeStamp(1700000000); }
  int Reported(std::string_view event) const {
    // The arrow tells reports from the logged errors themselves, which contain the same words and
    // would otherwise be counted too.
    return int(std::ranges::count_if(log.Lines(), [event](const LogLine& line) {
      return line.text.starts_with("=========> ") && line.text.find(event) != std::string::npos;
    }));
  }

  engine::Run run;
  LogCapture log;
};

TEST_F(AnalyticsTest, EventsCarryTheirFieldsAndTheCounters) {
  GameManager::PlayerData().SetItem(kLevelKey, 1);
  FirebaseAnalyticsUtil::SendEvent("assetCheckDone");
  FirebaseAnalyticsUtil::LogTradeEvent(3, 1001, 50);
  FirebaseAnalyticsUtil::LogGamePlayLevelOverEvent(GameModuleId::Merge, true);
  const auto lines = log.Lines();
  ASSERT_EQ(lines.size(), 3u);
  // The leading 1 in info is the level set above, and localTime is the stamp from the constructor.
  EXPECT_EQ(lines[0].text,
            "=========> assetCheckDone     "
            R"({"info":"1@0@0@0@0@0@0@0@0@0@0@0","localTime":"1700000000"})");
  // The fields are not in the order of the arguments: 3, 1001, 50 is sent as 1001@3@50.
  EXPECT_TRUE(log.Has(R"(,"ext":"1001@3@50"})"));
  EXPECT_TRUE(log.Has("=========> MergeLevelOver "));
  EXPECT_TRUE(log.Has(R"(,"ext":"0@1"})"));
}

TEST_F(AnalyticsTest, ARushOfErrorsIsReportedInPart) {
  const auto wait = [this](double seconds) {
    // An eighth of a second is exact in binary, so wait(5) is 40 steps with no rounding error.
    for (; seconds > 0; seconds -= 0.125) run.Get<Engine>().Step(0.125);
  };
  // The handler has to exist before the errors are logged in order to hear them.
  MonoSingleGenerator<ExceptionHandler>::Entity();
  LogWarning("a warning");
  for (int i = 0; i < 12; ++i) LogError("error {}", i);
  EXPECT_EQ(Reported("ClientError"), 0);
  wait(5);
  EXPECT_EQ(Reported("ClientError"), 1);
  wait(4);
  // Reports go out over time, and of the twelve errors only 0 to 9 are sent; 10 and 11 are
  // dropped. A later error is reported again, so the limit does not last.
  EXPECT_EQ(Reported("ClientError"), 10);
  EXPECT_EQ(Reported("error 10"), 0);
  EXPECT_TRUE(log.Has(R"([type]:Error\r\n@[exception message]:error 9\r\n@[stack trace]:AnalyticsTest.cpp)"));
  LogError("a later one");
  wait(5);
  EXPECT_EQ(Reported("a later one"), 1);
}

}  // namespace
}  // namespace game
