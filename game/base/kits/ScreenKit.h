// The shape of the window, and what it means for canvases and eyes.
#pragma once
#include "engine/core/Math.h"

namespace engine {
class Box;
}

namespace game {

struct ScreenKit {
  // What the interface is laid out for, as Canvas::Create has it.
  static constexpr engine::Vec2 referenceResolution{1920, 1080};

  static float GetAspectRatio();  // width by height
  // Longer screens have room at the sides.
  static constexpr float kLongScreen = 1.88f;
  // Which side a layout for an upright phone has to match.
  enum class ScreenMatchType { Width, Height };
  static ScreenMatchType CalcScreenMatchType() {
    return GetAspectRatio() > 9 / 16.f ? ScreenMatchType::Height : ScreenMatchType::Width;
  }
  // What a root canvas measures: the reference, and more in one direction.
  static engine::Vec2 GetCanvasSize();
  // Where a UI object is seen, in units of that canvas from its middle.
  static engine::Rect GetScreenRect(const engine::Box& box);

  // In degrees from bottom to top: shows as much to both sides as the given one does on a window of the
  // reference's shape.
  static float AdjustFieldOfView(float designTimeVerticalFieldOfView);
};

}  // namespace game
