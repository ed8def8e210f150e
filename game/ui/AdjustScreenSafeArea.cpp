/*
 * Fits the panel's side anchors to the screen's aspect ratio, and does so again only when that
 * ratio changes.
 */
#include "game/ui/AdjustScreenSafeArea.h"

#include "engine/ui/Box.h"
#include "game/base/kits/ScreenKit.h"

namespace game {

WIDGET(AdjustScreenSafeArea)

void AdjustScreenSafeArea::Refresh() {
  const float aspect = ScreenKit::GetAspectRatio();
  // aspect_ starts at 0, so the first call gets past this.
  if (std::exchange(aspect_, aspect) == aspect) return;
  // At 2.0 the panel spans 0.04 to 0.96 of the width; at 1.33, all of it.
  const float edge = aspect < 1.5f ? 0 : 0.04f;
  Box::Of(object)->SetAnchors({edge, 0}, {1 - edge, 1});
}

}  // namespace game
