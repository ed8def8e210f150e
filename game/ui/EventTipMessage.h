// A line of text that shows up and goes by itself.
#pragma once
#include <string>

namespace game {

// Pending
class EventTipMessage {
 public:
  static void ShowTipMessage(std::string text) {}
};

}  // namespace game
