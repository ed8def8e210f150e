#include "game/scene/hud/HomeButton.h"

namespace game {

VIEW(HomeButton, View)

void HomeButton::Awake() {
  button->onClick.Add([this] { redPoint->Know(); });
}

void HomeButton::SetFlash(bool on, int beats) {
  if (flash->ActiveSelf() == on) return;
  flash->SetActive(on);
  flash->SetLocalScale(1);
  pulse_.Kill();
  if (on)
    pulse_ = Tween::Scale(flash, 1.12f, 0.5f, {.ease = Ease::InOutSine, .loops = beats, .alternate = true});
}

void HomeButton::ShowGain(int points) {
  constexpr float kStays = 1.6f, kPops = 0.25f;
  gained_ = (gain->object->ActiveSelf() ? gained_ : 0) + points;
  gain->Set(fmt::format("+{}", gained_));
  gain->object->SetActive(true);
  Tween::KillAll(gain);
  gain->object->SetLocalScale(0.6f);
  Tween::Chain(gain, {Tween::Scale(gain->object, 1, kPops, {.ease = Ease::OutBack}), Tween::Pause(kStays),
                      Tween::Call([this] { gain->object->SetActive(false); })});
}

}  // namespace game
