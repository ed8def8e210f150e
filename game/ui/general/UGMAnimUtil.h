// Movements of things that were won, and that ask for a tap.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"

namespace game {

struct UGMAnimUtil {
  // One of a row of rewards, after so many seconds. It has its place from the start, so that those before it
  // don't move aside.
  static void PopIn(Object& reward, float delay);
  static constexpr float kEmpty = 1.7f;  // seconds until all has left an opened chest, and it closes
  // What gains come out of opens, if it is a chest or a present, and closes again unless it `stays` open.
  // Returns the seconds until it is open. What the picture goes on to show meanwhile is left alone.
  static float OpenLid(Image& box, bool stays = false);
  // Only the lid of what stands there opened from now on.
  static void SwingLid(Image& box);
  // A box that wants to be opened rattles, rests, and rattles again. `sequence` keeps the movement.
  static void PlayBoxShakeAnim(Tween& sequence, Object& box);
  static void StopBoxShakeAnim(Tween& sequence, Object& box);
};

// Its object grows in, and then wobbles for ever.
class PopUpAnim : public Component {
 public:
  float initialScale = 0.2f, animationDuration = 0.5f;
  float shakeDuration = 0.2f, shakeStrength = 0.1f;
  int shakeVibrato = 5;
  FIELDS(initialScale, animationDuration, shakeDuration, shakeStrength, shakeVibrato)

  void Start() override;
};

}  // namespace game
