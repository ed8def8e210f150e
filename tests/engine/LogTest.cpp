/*
 * Checks who gets a log line: a capture keeps those of all threads, a listener is told only those
 * of the main thread, and without a Run they go to the error stream.
 */
#include "engine/core/Log.h"

#include <thread>

#include "engine/core/Run.h"

using namespace engine;

TEST(Log, CaptureSeesLinesOfEveryThreadAndListenersThoseOfTheMainThread) {
  engine::Run run;
  LogCapture log;
  std::vector<std::string> heard;
  {
    LogListener listener([&](const LogLine& line) {
      heard.push_back(line.text);
      // This line is captured but not told to the listener again, which would never end.
      LogInfo("a listener's own line");
    });
    LogError("no item {} in {}", 7, "bag");
    std::thread([] { LogWarning("slow"); }).join();
    // WriteLog takes a finished text, so braces in it are no placeholders.
    WriteLog(LogLevel::Exception, "braces {} stay");
  }
  LogInfo("nobody listens");

  EXPECT_EQ(heard, (std::vector<std::string>{"no item 7 in bag", "braces {} stay"}));
  // Four lines are written directly, and the listener adds one for each of the two that it hears.
  ASSERT_EQ(log.Lines().size(), 6u);
  EXPECT_EQ(log.Lines()[0].level, LogLevel::Error);
  EXPECT_THAT(log.Lines()[0].where, testing::StartsWith("LogTest.cpp:"));
  EXPECT_TRUE(log.Has("slow"));
  EXPECT_EQ(log.Count(LogLevel::Info), 3);
}

TEST(Log, ListenersMayGoWhileTheyAreTold) {
  engine::Run run;
  LogCapture log;
  int second = 0;
  std::optional<LogListener> last;
  // The first listener removes the second during the very first line, so the second must be
  // skipped even there.
  LogListener first([&](const LogLine&) { last.reset(); });
  last.emplace([&](const LogLine&) { ++second; });
  LogInfo("one");
  LogInfo("two");
  EXPECT_EQ(second, 0);
}

TEST(Log, PrintsWithoutARun) {
  testing::internal::CaptureStderr();
  LogWarning("early");
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::StartsWith("warning: early (LogTest.cpp:"));
}
