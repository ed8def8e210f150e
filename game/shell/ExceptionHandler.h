// Reports the errors in the log to the analytics, a few at a time, so that a rush of them drowns nothing.
#pragma once
#include <optional>
#include <queue>

#include "engine/core/Log.h"
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace game {

class ExceptionHandler : public Component {
 public:
  // While it is off, nothing is collected.
  void SetIsHandler(bool isHandler) { isHandler_ = isHandler; }

  void Awake() override;

 private:
  void Handler(const LogLine& line);
  Task<> ProcessLogs(std::stop_token stop);

  bool isHandler_ = true;
  std::queue<std::string> logQueue_;
  int currentLogCount_ = 0;  // since the queue was empty
  std::optional<LogListener> listener_;
};

}  // namespace game
