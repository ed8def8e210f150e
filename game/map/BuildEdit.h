// Placing, moving and storing buildings.
#pragma once

namespace game {

// Pending
class BuildEdit {
 public:
  // Forgets what was being placed.
  void InitBuildEdit() {}
};

}  // namespace game
