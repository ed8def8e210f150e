#include "game/scene/hud/HomeButton.h"

namespace game {

VIEW(HomeButton, View)

void HomeButton::SetFlash(bool on) {
  if (flash->ActiveSelf() == on) return;
  flash->SetActive(on);
  flash->SetLocalScale(1);
  pulse_.Kill();
  constexpr int kBeats = 8;  // then the ring rests: at most times something is ready
  if (on)
    pulse_ = Tween::Scale(flash, 1.12f, 0.5f, {.ease = Ease::InOutSine, .loops = kBeats, .alternate = true});
}

}  // namespace game
