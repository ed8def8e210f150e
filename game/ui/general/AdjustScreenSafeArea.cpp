#include "game/ui/general/AdjustScreenSafeArea.h"

#include <cstdio>

#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/shell/PlatformAPI.h"

namespace game {

WIDGET(AdjustScreenSafeArea)

void AdjustScreenSafeArea::Refresh() {
  const Vec2 screen = Run::Get<Canvases>().Window();
  if (std::exchange(screen_, screen) != screen) ApplySafeArea(Run::Get<PlatformAPI>().GetSafeArea());
}

void AdjustScreenSafeArea::ApplySafeArea(const std::string& insets) {
  Box& panel = *Box::Of(object);
  if (screen_.x < 1.5f * screen_.y) return panel.SetAnchors(Vec2(0), Vec2(1));
  float left = 0, top = 0;
  if (std::sscanf(insets.c_str(), "%f,%*f,%*f,%f", &left, &top) != 2)
    return panel.SetAnchors({0.04f, 0}, {0.96f, 1});
  const float edge = std::max(left / screen_.x - 0.005f, 0.f);
  panel.SetAnchors({edge, 0}, {1 - edge, 1 - top / screen_.y});
}

}  // namespace game
