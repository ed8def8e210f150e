#include "game/ui/general/UGMAnimUtil.h"

#include "engine/ui/View.h"

namespace game {

WIDGET(PopUpAnim)

void UGMAnimUtil::PopIn(Object& reward, float delay) {
  reward.SetLocalScale(0);
  Tween::Chain(&reward, {Tween::Pause(delay), Tween::Scale(&reward, 1.25f, 0.1f, {.ease = Ease::OutCubic}),
                         Tween::Scale(&reward, 1, 0.1f, {.ease = Ease::InCubic})});
}

void UGMAnimUtil::PlayBoxShakeAnim(Tween& sequence, Object& box) {
  StopBoxShakeAnim(sequence, box);
  std::vector<Tween> swings;
  for (const float degrees : {-6.f, 6.f, -6.f, 6.f, 0.f})
    swings.push_back(Tween::Rotate(&box, glm::angleAxis(glm::radians(degrees), Vec3(0, 0, 1)), 0.133f));
  const Tween swell = Tween::Chain(&box, {Tween::Scale(&box, 1.12f, 0.33f), Tween::Scale(&box, 1, 0.33f)});
  const Tween rattle = Tween::Together(&box, {Tween::Chain(&box, std::move(swings)), swell});
  sequence = Tween::Chain(&box, {rattle, Tween::Pause(1.83f)}, {.loops = Tween::kForever});
}

void UGMAnimUtil::StopBoxShakeAnim(Tween& sequence, Object& box) {
  sequence.Kill();
  box.SetLocalRotation({1, 0, 0, 0});
  box.SetLocalScale(1);
}

void PopUpAnim::Start() {
  const auto wobble = [this] {
    Tween::ShakeScale(object, Vec3(shakeStrength), shakeDuration, shakeVibrato, {.loops = Tween::kForever});
  };
  object->SetLocalScale({initialScale, initialScale, 1});
  Tween::Scale(object, 1, animationDuration, {.ease = Ease::OutBack, .onComplete = wobble});
}

}  // namespace game
