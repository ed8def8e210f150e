/*
 * Derives canvas sizes, on-screen rectangles and viewing angles from the window's size, which is
 * read anew on each call, so a result kept across a resize no longer fits.
 */
#include "game/base/kits/ScreenKit.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"

namespace game {

float ScreenKit::GetAspectRatio() {
  const Vec2 window = Run::Get<Canvases>().Window();
  return window.x / window.y;
}

Vec2 ScreenKit::GetCanvasSize() {
  const Vec2 window = Run::Get<Canvases>().Window();
  const Vec2 scale = window / referenceResolution;
  // Dividing by the smaller scale keeps both sides at or above the reference: a 2400x1080 window
  // has scales 1.25 and 1, so the canvas is 2400x1080.
  return window / std::min(scale.x, scale.y);
}

Rect ScreenKit::GetScreenRect(const Box& box) {
  const Vec2 window = Run::Get<Canvases>().Window();
  const Vec2 scale = GetCanvasSize() / window;
  const Rect seen = box.OnScreen();
  return {(seen.x - window.x / 2) * scale.x, (seen.y - window.y / 2) * scale.y, seen.width * scale.x,
          seen.height * scale.y};
}

float ScreenKit::AdjustFieldOfView(float designTimeVerticalFieldOfView) {
  // The visible width follows the tangent of the half angle, so the tangent is scaled and not the
  // angle: on a 4:3 window the factor is 1.33, and 60 degrees become about 75.
  const float design = std::tan(glm::radians(designTimeVerticalFieldOfView) / 2);
  const float wider = referenceResolution.x / referenceResolution.y / GetAspectRatio();
  return glm::degrees(2 * std::atan(design * wider));
}

}  // namespace game
