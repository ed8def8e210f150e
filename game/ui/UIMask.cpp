#include "game/ui/UIMask.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/stage/LastBlur.h"
#include "engine/stage/Stage.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"

namespace game {

VIEW(UIMask, View)
WIDGET(BlurThatFades)
WIDGET(Spotlight)

namespace {

struct Spotlights {
  Holds on;
};

}  // namespace

void Spotlight::OnEnable() { hold_ += Run::Get<Spotlights>().on.Take(); }

void UIMask::FadeTo(float alpha) {
  if (std::exchange(target_, alpha) == alpha) return;
  // It comes as evenly as the window grows: else the island would seem to be blurred in one step.
  if (alpha > 0)
    Fade(*object, alpha, WindowMotion::kGrows, Ease::Linear);
  else
    Fade(*object, alpha);
}

void UIMask::Settle() {
  auto* group = object->Get<Group>();
  Tween::KillAll(group);
  group->alpha = target_;
}

void UIMask::Fade(Object& thing, float alpha, float seconds, Ease ease) {
  Group* group = thing.GetOrAdd<Group>();
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, alpha, seconds, {.ease = ease, .unscaled = true});
}

void UIMask::Update() {
  const Group& group = *object->Get<Group>();
  const bool isDark = target_ > 0 && group.alpha == target_;
  if (std::exchange(isDark_, isDark) != isDark) {
    blurred_.End();
    if (isDark) blurred_ += Run::Get<Stage>().blurred.Take();
  }
  blur->SetActive(!isDark && group.alpha > 0);
}

void BlurThatFades::Paint(Painter& painter) {
  if (const auto* island = Run::Get<engine::LastBlur>().picture)
    painter.Picture(island->Color(), GetBox().Local());
}

void UIMask::LateUpdate() {
  Run::Get<OpenThings>().HearPresses();
  Run::Get<OpenThings>().Update();
  // Already in the picture in which a window opens: that one takes long anyway, and the next ones are quick.
  Stage& stage = Run::Get<Stage>();
  stage.blursSoon = isAwaited;
  stage.holdsStill = isAwaited || Run::Get<CloudMaskUI>().IsCovering();
  stage.isCrossed = !WindowMotion::IsAllStill();
  const bool isNight = bool(Run::Get<Spotlights>().on);
  if (std::exchange(isNight_, isNight) != isNight) Fade(*night, isNight ? 1 : 0);
}

}  // namespace game
