// Vibration of a phone. Nothing else has any: there all of it does nothing.
#pragma once
#include <cstdint>
#include <vector>

namespace game {

enum class VibrationType { LinkVibration = 1, FireworkVibration, ChessEliminateVibration };

struct VibrationInfo {
  std::vector<int64_t> milliseconds;
  std::vector<int> amplitudes;  // -1 is the device's own
};

// The device's part. A port to a phone replaces it.
struct Vibration {
  static void Init() {}
  static bool HasVibrator() { return false; }
  static void VibrateWave(const VibrationInfo& wave, int repeatFrom = -1) {}
  static void Cancel() {}
};

struct VibrationSystem {
  static VibrationInfo Preset(VibrationType type) {
    switch (type) {
      case VibrationType::ChessEliminateVibration:
        return {{30}, {5}};
      case VibrationType::FireworkVibration:
        return {{60}, {5}};
      default:
        return {{18}, {5}};
    }
  }
  static void PlaySingleVibration(int64_t milliseconds, int amplitude) {
    Vibration::VibrateWave({{milliseconds}, {amplitude}});
  }
  static void PlayVibration(const VibrationInfo& wave) { Vibration::VibrateWave(wave); }
  static void PlayVibration(VibrationType type) { PlayVibration(Preset(type)); }
};

}  // namespace game
