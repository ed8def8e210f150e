// What the home scene is made of.
#pragma once

namespace game {

// Pending
class TheData {
 public:
  void Init() {}
};

}  // namespace game
