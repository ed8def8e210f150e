// Vibration in the smaller games: pulses, waves and presets. The motor is that of game/shell/Vibration.h,
// which knows no strength: it runs at any amplitude but 0.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/core/StopScope.h"

namespace game {

enum class VibrationType { LinkVibration = 1, FireworkVibration, ChessEliminateVibration };

struct VibrationInfo {
  std::vector<int64_t> milliseconds;
  std::vector<int> amplitudes;  // one for each; -1 is the device's own
};

class Vibration {
 public:
  static bool HasVibrator();
  static void VibratePop() { VibrateWave({{50}, {-1}}); }
  static void VibratePeek() { VibrateWave({{100}, {-1}}); }
  static void VibrateNope() { VibrateWave({{0, 50, 50, 50}, {0, -1, 0, -1}}); }
  // Replaces a wave that is going on. At its end the wave begins again at the part `repeatFrom`; with -1 it
  // is over.
  static void VibrateWave(VibrationInfo wave, int repeatFrom = -1);
  static void Cancel();

 private:
  engine::StopScope wave_;
};

struct VibrationSystem {
  static void PlaySingleVibration(int64_t milliseconds, int amplitude) {
    Vibration::VibrateWave({{milliseconds}, {amplitude}});
  }
  static void PlayWaveVibration(VibrationInfo wave, int repeatFrom) {
    Vibration::VibrateWave(std::move(wave), repeatFrom);
  }
  static void PlayVibration(VibrationInfo wave) { Vibration::VibrateWave(std::move(wave)); }
  // LinkVibration for what it doesn't know.
  static void PlayVibration(VibrationType type);
};

}  // namespace game
