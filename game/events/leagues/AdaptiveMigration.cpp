/*
 * Sets the widths and edges of panels once they awake, by whether the screen counts as long.
 * AdaptiveMigration puts in fixed values for either kind, while the other component widens what it
 * finds.
 */
#include "game/events/leagues/AdaptiveMigration.h"

#include "engine/ui/Box.h"

namespace game {

WIDGET(AdaptiveMigration)
WIDGET(DownBgAdaptiveMigration)

namespace {

// How far its left and right edges are from their anchors.
void SetSides(Box& box, float min, float max) {
  box.SetSizeDelta({max - min, box.SizeDelta().y});
  // The position is that of the pivot: edges at 10 and 110 with a pivot of 0.5 give a width of 100
  // and x = 60.
  box.SetPosition({min + box.Pivot().x * (max - min), box.Position().y});
}

}  // namespace

bool AdaptiveMigration::IsLong() { return ScreenKit::GetAspectRatio() >= DEFAULT_ASPECT_RATIO; }

void AdaptiveMigration::InitAdjust() {
  Box& left = *Box::Of(leftTransform);
  left.SetSizeDelta({float(IsLong() ? leftLongSizeDelta : leftShortSizeDelta), left.SizeDelta().y});
  SetSides(*Box::Of(rightTransform), float(IsLong() ? rightLongOffsetMin : rightShortOffsetMin),
           float(IsLong() ? rightLongOffsetMax : rightShortOffsetMax));
}

// Builds on the present size, so a second call would widen the panel again.
void DownBgAdaptiveMigration::InitAdjust() {
  constexpr float kWider = 100;
  if (!AdaptiveMigration::IsLong()) return;
  Box& box = *Box::Of(object);
  const float min = box.Position().x - box.Pivot().x * box.SizeDelta().x;
  SetSides(box, min - kWider, min + box.SizeDelta().x + kWider);
}

}  // namespace game
