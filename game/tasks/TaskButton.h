// The main screen's button for the tasks.
#pragma once

namespace game {

// Pending
class TaskButton {
 public:
  // Null while there is none.
  static TaskButton* Instance() { return nullptr; }
  void FlashButton(bool isFlash) {}
};

}  // namespace game
