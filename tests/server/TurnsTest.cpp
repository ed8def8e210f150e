/*
 * Checks in which order Turns serves those who ask, and that one of them can't fill the log. Ask
 * queues a job that, when run, moves a made-up clock on by its cost and notes the asker's first
 * letter; Served runs jobs until none is left and hands over the letters.
 */
#include "server/Turns.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace server {
namespace {

class TurnsTest : public testing::Test {
 protected:
  TurnsTest() {
    // The time is static, as the watch captures nothing, and would otherwise carry over from the
    // test before.
    now_ = 0;
    engine::Run::Get<engine::Clock>().SetWatch([] { return now_; });
  }
  void Ask(const std::string& who, double seconds) {
    turns_.Add(turns_.Of(who), [this, who, seconds] {
      now_ += seconds;
      served_ += who[0];
    });
  }
  std::string Served() {
    while (turns_.Next()) continue;
    return std::exchange(served_, "");
  }

  engine::Run run_;
  engine::LogCapture log_;
  Turns turns_;
  std::string served_;
  static inline double now_;
};

TEST_F(TurnsTest, OnlyWhoeverTakesMuchWaits) {
  for (const char* who : {"heavy", "light"}) Ask(who, 0.01);
  EXPECT_EQ(Served(), "hl") << "as they came";
  for (int i = 0; i < 3; ++i) Ask("heavy", 1);
  EXPECT_EQ(Served(), "hhh") << "there is time for all of it";

  now_ += 20;
  // Heavy has used 3.01 seconds by now and light 0.01. Twenty seconds don't make up for that, so
  // heavy comes last though it asked first.
  for (const char* who : {"heavy", "heavy", "new", "light", "light"}) Ask(who, 0.01);
  EXPECT_EQ(Served(), "llnhh");
  now_ += 200;
  for (const char* who : {"stranger", "heavy"}) Ask(who, 1);
  EXPECT_EQ(Served(), "hs") << "it is forgiven";
}

TEST_F(TurnsTest, NobodyFillsTheLog) {
  for (const char* who : {"loud", "quiet"})
    for (int i = who[0] == 'l' ? 0 : 999; i < 1000; ++i)
      turns_.Add(turns_.Of(who), [=] { engine::LogWarning("{} has sent nonsense", who); });
  Served();
  EXPECT_LT(log_.Lines().size(), 100u);
  EXPECT_TRUE(log_.Has("quiet"));
}

}  // namespace
}  // namespace server
