// The float at the fishing place.
#pragma once

namespace game {

// Pending
class Bobber {
 public:
  void CreatBubble() {}
};

}  // namespace game
