// Makes the device shake in the player's hand. A desktop has nothing to shake with: nothing happens there.
#pragma once
#include <cstdint>
#include <functional>

#include "engine/core/StopScope.h"

namespace game {

// The device's motor, for whoever has one to plug in.
struct Vibrator {
  static constexpr int kOnce = -1, kRepeat = 0;
  std::function<void(int milliseconds, int repeat)> vibrate;
};

struct VibrationUtil {
  static void TriggerVibration(float milliseconds, int isLoop = Vibrator::kOnce);
  static void DefaultVibration();
};

class VibrationManager {
 public:
  static bool IsVibrationSupported();
  // A pulse now and, after a positive time, another. It takes the place of one that is still to come.
  static void Vibrate(int64_t milliseconds = 0);
  // The last pulse, at once.
  static void StopVibration() { Vibrate(); }

 private:
  engine::StopScope vibrationTimer_;
};

}  // namespace game
