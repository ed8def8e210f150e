#include "game/ui/UIMask.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/scene/camera/TheCamera.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(UIMask, View, "UIMask")

void UIMask::FadeTo(float alpha) {
  if (std::exchange(target_, alpha) == alpha) return;
  Run::Get<TheCamera>().SetBlurred(alpha > 0);
  Group* group = object->Get<Group>();
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, alpha, UIModule::AnimTime / 1000.f, {.unscaled = true});
}

void UIMask::OnDisable() { Run::Get<TheCamera>().SetBlurred(false); }

}  // namespace game
