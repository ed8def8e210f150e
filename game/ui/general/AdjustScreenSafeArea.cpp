/*
 * Turns the platform's insets into anchors by dividing them by the window's size. The wide-screen
 * panel follows each change of that size; the tall-screen one is fitted at Start or by a call.
 */
#include "game/ui/general/AdjustScreenSafeArea.h"

#include <cstdio>

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/shell/PlatformAPI.h"

namespace game {

WIDGET(AdjustScreenSafeArea)
WIDGET(AdjustSafeArea)
WIDGET(AdjustSafeAreaCust)

void AdjustScreenSafeArea::Refresh() {
  const Vec2 screen = Run::Get<Canvases>().Window();
  if (std::exchange(screen_, screen) != screen) ApplySafeArea(Run::Get<PlatformAPI>().GetSafeArea());
}

void AdjustScreenSafeArea::ApplySafeArea(const std::string& insets) {
  Box& panel = *Box::Of(object);
  if (screen_.x < 1.5f * screen_.y) return panel.SetAnchors(Vec2(0), Vec2(1));
  float left = 0, top = 0;
  // Skipped fields aren't counted, so 2 means that the first and the fourth number were both read.
  if (std::sscanf(insets.c_str(), "%f,%*f,%*f,%f", &left, &top) != 2)
    return panel.SetAnchors({0.04f, 0}, {0.96f, 1});
  // An inset of 120 on a width of 2400 gives 0.05 - 0.005: the panel spans 0.045 to 0.955.
  const float edge = std::max(left / screen_.x - 0.005f, 0.f);
  panel.SetAnchors({edge, 0}, {1 - edge, 1 - top / screen_.y});
}

void AdjustSafeArea::Start() {
  if (autoAdjust) ApplySafeArea(Run::Get<PlatformAPI>().GetSafeArea());
}

void AdjustSafeArea::ApplySafeArea(const std::string& insets) {
  const Vec2 screen = Run::Get<Canvases>().Window();
  float below = 0, above = 0;
  std::sscanf(insets.c_str(), "%*f,%f,%*f,%f", &below, &above);
  float bottom = below / screen.y, top = 1 - above / screen.y;
  // Insets that can't be read stay 0 and land here as well. A screen of 1080 by 2400 has 0.45 and
  // takes the defaults.
  if (bottom <= 0.01f && top >= 0.99f) {
    const bool isTall = screen.x / screen.y <= 0.501f;
    bottom = isTall ? DefaultSafeAnchorMin : 0;
    top = isTall ? DefaultSafeAnchorMax : 1;
  }
  Box::Of(object)->SetAnchors({0, ignoreBottomAdjust ? 0 : bottom}, {1, ignoreTopAdjust ? 1 : top});
}

}  // namespace game
