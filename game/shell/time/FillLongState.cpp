/*
 * Empties the ring and lets a tween fill it evenly within 0.4 seconds.
 */
#include "game/shell/time/FillLongState.h"

#include "engine/animation/Tween.h"

namespace game {

VIEW(FillLongState, View)

void FillLongState::StartFill() {
  imageToFill->amount = 0;
  Tween::To<&Image::amount>(imageToFill, 1, 0.4f, {.ease = Ease::Linear});
}

}  // namespace game
