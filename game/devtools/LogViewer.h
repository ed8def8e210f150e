// The newest lines of the log, over the game. F12 shows and hides them.
#pragma once
#include <deque>
#include <optional>

#include "engine/core/Log.h"
#include "engine/ui/Text.h"

namespace game {

class LogViewer : public Component {
 public:
  void Awake() override;
  void Update() override;

 private:
  void Toggle();

  std::deque<LogLine> lines_;
  bool hasNews_ = false;
  Ref<Text> text_;  // while it is shown
  std::optional<LogListener> listener_;
};

}  // namespace game
