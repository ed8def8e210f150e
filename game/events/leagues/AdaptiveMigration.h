// Components that make a panel wider on a long screen, which has room at the sides.
#pragma once
#include "engine/ui/View.h"
#include "game/base/kits/ScreenKit.h"

namespace game {

// Two columns. Their widths and edges are set in the template, in units, for both kinds of screens.
class AdaptiveMigration : public View {
 public:
  static constexpr float DEFAULT_ASPECT_RATIO = ScreenKit::kLongScreen;  // from here on a screen is long
  static bool IsLong();

  Part<Object> leftTransform, rightTransform;
  int leftShortSizeDelta = 0, leftLongSizeDelta = 0;
  // From the left and the right edge of what is around it, to the right.
  int rightShortOffsetMin = 0, rightShortOffsetMax = 0, rightLongOffsetMin = 0, rightLongOffsetMax = 0;
  FIELDS(leftTransform, rightTransform, leftShortSizeDelta, leftLongSizeDelta, rightShortOffsetMin,
         rightShortOffsetMax, rightLongOffsetMin, rightLongOffsetMax)

  void Awake() override { InitAdjust(); }
  void InitAdjust();
};

// A whole panel, which gets wider on both sides.
class DownBgAdaptiveMigration : public Component {
 public:
  void Awake() override { InitAdjust(); }
  void InitAdjust();
};

}  // namespace game
