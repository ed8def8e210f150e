// How finely the island is drawn: as the device can bear it, or as the player has chosen.
#pragma once
#include "engine/core/Math.h"
#include "engine/platform/Device.h"
#include "engine/render/Fineness.h"

namespace engine {
struct Quality;
}

namespace game {

enum class CustomPerformanceLevel { Unset = -1, Low, Medium, High, VeryHigh };

class VantorQualitySettings {
 public:
  // At the start: as it was chosen or found out before, else as the device seems to be.
  void Setup();
  // Draws like that from now on, and after every start.
  void SetQualityLevel(CustomPerformanceLevel level);
  CustomPerformanceLevel CurrentLevel() const { return currentLevel_; }
  // After each frame that is seen, with the window's load: the plain picture gets as sharp as the machine can
  // draw in time. It changes while the view moves or a window lies over it, so that nobody sees the step.
  void KeepPace(double load);

  static CustomPerformanceLevel GetCustomPerformanceLevel(const Device& device);
  // What it means on a screen of that many pixels.
  static Quality GetQuality(CustomPerformanceLevel level);

 private:
  void Apply(CustomPerformanceLevel level);

  CustomPerformanceLevel currentLevel_ = CustomPerformanceLevel::Medium;
  Fineness fineness_;
  float scale_ = 1;  // that the plain picture shall have
  Vec3 eye_{0};      // where the last picture was seen from
};

}  // namespace game
