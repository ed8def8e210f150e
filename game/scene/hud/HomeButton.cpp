#include "game/scene/hud/HomeButton.h"

namespace game {

VIEW(HomeButton, View)

void HomeButton::SetFlash(bool on, int beats) {
  if (flash->ActiveSelf() == on) return;
  flash->SetActive(on);
  flash->SetLocalScale(1);
  pulse_.Kill();
  if (on)
    pulse_ = Tween::Scale(flash, 1.12f, 0.5f, {.ease = Ease::InOutSine, .loops = beats, .alternate = true});
}

}  // namespace game
