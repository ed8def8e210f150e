#include "game/minigames/tilematch/board/CelebrateEffectViewController.h"

#include "game/ui/general/Celebration.h"

namespace game::AnimalMatch {

void CelebrateEffectViewController::OnEnable() {
  subscription_ = Subscribe<CelebrateEvent>([](const CelebrateEvent& event) {
    SetCelebrateEffect(event.type == CelebrateEventType::ShowCelebrateEffect);
  });
}

void CelebrateEffectViewController::SetCelebrateEffect(bool on) {
  // It ends by itself. The window that follows has the climax.
  if (on) Celebration::Announce({.size = Celebration::SizeOf(Celebration::Deed::Game)});
}

}  // namespace game::AnimalMatch
