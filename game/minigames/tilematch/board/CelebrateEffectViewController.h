// Celebrates a victory over the board of animal tiles.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/minigames/tilematch/events/MatchEvents.h"

namespace game::AnimalMatch {

class CelebrateEffectViewController : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override { subscription_.End(); }
  static void SetCelebrateEffect(bool on);

 private:
  Subscription subscription_;
};

}  // namespace game::AnimalMatch
