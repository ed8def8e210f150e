#include "game/minigames/tilematch/board/CelebrateEffectViewController.h"

#include "game/minigames/tilematch/board/BoardViewController.h"
#include "game/scene/world/Effects.h"

namespace game::AnimalMatch {

void CelebrateEffectViewController::OnEnable() {
  subscription_ = Subscribe<CelebrateEvent>([this](const CelebrateEvent& event) {
    SetCelebrateEffect(event.type == CelebrateEventType::ShowCelebrateEffect);
  });
}

void CelebrateEffectViewController::SetCelebrateEffect(bool on) {
  constexpr float kBetween = 0.4f;
  CancelInvokes();
  if (!on) return;
  Effects::Confetti(*object, BoardViewController::kBase + Vec3(10, 6, 8), 120, Vec3(22, 2, 12));
  Invoke(kBetween, [this] { SetCelebrateEffect(true); });
}

}  // namespace game::AnimalMatch
