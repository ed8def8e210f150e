// Countdowns by key, in seconds of the server's time.
#pragma once

namespace game {

// Pending
class CountDownCenter {
 public:
  static void StopAllCountdown() {}
};

}  // namespace game
