// Timed tasks of buildings and crops.
#pragma once

namespace game {

// Pending
class EntityTaskManager {
 public:
  void ResetData() {}
};

}  // namespace game
