/*
 * Collects error lines from the log in a queue, which a repeating timer empties into the
 * analytics.
 */
#include "game/shell/ExceptionHandler.h"

#include "engine/core/EnumNames.h"
#include "game/shell/FirebaseAnalyticsUtil.h"

namespace game {

namespace {
constexpr int kMaxLogCount = 10;
constexpr float kLogProcessInterval = 5;
}  // namespace

void ExceptionHandler::Awake() {
  listener_.emplace([this](const LogLine& line) { Handler(line); });
  Invoke(
      kLogProcessInterval, [this] { Forget(ProcessLogs(Life())); }, kLogProcessInterval);
}

void ExceptionHandler::Handler(const LogLine& line) {
  // Lines beyond the tenth are dropped, not put off, until ProcessLogs sets the count back.
  if (!isHandler_ || line.level < LogLevel::Error || currentLogCount_ >= kMaxLogCount) return;
  ++currentLogCount_;
  logQueue_.push(fmt::format("[type]:{}\r\n@[exception message]:{}\r\n@[stack trace]:{}\r\n",
                             EnumName(line.level), line.text, line.where));
}

Task<> ExceptionHandler::ProcessLogs(std::stop_token stop) {
  while (!logQueue_.empty()) {
    const std::string line = std::move(logQueue_.front());
    logQueue_.pop();
    FirebaseAnalyticsUtil::LogClientErrorEvent(line);
    // Ten lines take about 2 seconds, less than the 5 between two runs.
    co_await Delay(0.2, stop);
  }
  currentLogCount_ = 0;
}

}  // namespace game
