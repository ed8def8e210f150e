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

void HomeButton::ShowGain(int points, const std::string& icon) {
  constexpr float kStays = 1.6f, kPops = 0.25f;
  Object* pill = gainPill.Get();
  gained_ = (pill->ActiveSelf() ? gained_ : 0) + points;
  gain->Set(fmt::format("+{}", gained_));
  gainIcon->sprite = icon;
  pill->SetActive(true);
  Tween::KillAll(pill);
  pill->SetLocalScale(0.6f);
  Tween::Chain(pill, {Tween::Scale(pill, 1, kPops, {.ease = Ease::OutBack}), Tween::Pause(kStays),
                      Tween::Call([pill] { pill->SetActive(false); })});
}

}  // namespace game
