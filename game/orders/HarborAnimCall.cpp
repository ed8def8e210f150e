/*
 * Plays a named clip, or does nothing without an Animator.
 */
#include "game/orders/HarborAnimCall.h"

namespace game {

WIDGET(HarborAnimCall)
WIDGET(TrainHookInfo)

void HarborAnimCall::Play(std::string_view clip) {
  if (Animator* animator = object->Get<Animator>()) animator->Play(clip);
}

}  // namespace game
