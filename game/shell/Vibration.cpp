/*
 * Passes pulses on to the function plugged into Vibrator and drops them when there is none.
 * Vibrate pulses at once and may leave PulseAfter waiting for a second pulse, under a stop token
 * from the one timer that all its calls share.
 */
#include "game/shell/Vibration.h"

#include "engine/core/Run.h"
#include "engine/core/Task.h"

namespace game {
namespace {

Task<> PulseAfter(double seconds, std::stop_token stop) {
  co_await Delay(seconds, stop);
  VibrationUtil::DefaultVibration();
}

}  // namespace

void VibrationUtil::TriggerVibration(float milliseconds, int isLoop) {
  if (const auto& vibrate = Run::Get<Vibrator>().vibrate) vibrate(int(milliseconds), isLoop);
}

void VibrationUtil::DefaultVibration() {
  constexpr float kPulse = 250;
  TriggerVibration(kPulse);
}

bool VibrationManager::IsVibrationSupported() { return Run::Get<Vibrator>().vibrate != nullptr; }

void VibrationManager::Vibrate(int64_t milliseconds) {
  if (!IsVibrationSupported()) return;
  StopScope& timer = Run::Get<VibrationManager>().vibrationTimer_;
  // Stopped before the new token is taken, else the new pulse would be cancelled along with the
  // old one.
  timer.Stop();
  VibrationUtil::DefaultVibration();
  // Vibrate(1500) pulses now and again 1.5 seconds later; with 0 or less the first pulse is the
  // last.
  if (milliseconds > 0) Forget(PulseAfter(double(milliseconds) / 1000, timer.Token()));
}

}  // namespace game
