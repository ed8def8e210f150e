#include "game/ui/UIMask.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(UIMask, View, "UIMask")

void UIMask::SetBlurred(bool blurred) {
  if (Camera* camera = Run::Get<Stage>().MainCamera()) camera->blurred = blurred;
}

void UIMask::FadeTo(float alpha) {
  if (std::exchange(target_, alpha) == alpha) return;
  SetBlurred(alpha > 0);
  Group* group = object->Get<Group>();
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, alpha, UIModule::AnimTime / 1000.f, {.unscaled = true});
}

void UIMask::OnDisable() { SetBlurred(false); }

}  // namespace game
