/*
 * Plays a wave as a task that starts the motor for each part whose amplitude isn't 0, and waits
 * out silent parts as well. One stop scope serves all waves, so a new wave or Cancel ends the one
 * before.
 */
#include "game/minigames/merge/framework/VibrationSystem.h"

#include "engine/core/Run.h"
#include "engine/core/Task.h"
#include "game/shell/Vibration.h"

namespace game {
namespace {

Task<> Play(VibrationInfo wave, int repeatFrom, std::stop_token stop) {
  const size_t parts = std::min(wave.milliseconds.size(), wave.amplitudes.size());
  for (size_t part = 0; part < parts;) {
    const int64_t milliseconds = wave.milliseconds[part];
    if (wave.amplitudes[part] != 0) VibrationUtil::TriggerVibration(float(milliseconds));
    co_await Delay(double(milliseconds) / 1000, stop);
    // With 4 parts and repeatFrom 2 the order is 0, 1, 2, 3, 2, 3 and so on, until it is stopped.
    if (++part == parts && repeatFrom >= 0) part = size_t(repeatFrom);
  }
}

}  // namespace

bool Vibration::HasVibrator() { return VibrationManager::IsVibrationSupported(); }

void Vibration::VibrateWave(VibrationInfo wave, int repeatFrom) {
  // Comes before the new wave takes its token, as it would otherwise stop that one too.
  Cancel();
  if (HasVibrator()) Forget(Play(std::move(wave), repeatFrom, Run::Get<Vibration>().wave_.Token()));
}

void Vibration::Cancel() { Run::Get<Vibration>().wave_.Stop(); }

void VibrationSystem::PlayVibration(VibrationType type) {
  const int64_t milliseconds = type == VibrationType::ChessEliminateVibration ? 30
                               : type == VibrationType::FireworkVibration     ? 60
                                                                              : 18;
  PlaySingleVibration(milliseconds, 5);
}

}  // namespace game
