// One medal with its stages and tasks, as a row of the player's own page.
#pragma once
#include "engine/ui/View.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class AchievementItem : public View {
 public:
  void Init(int medalId, const ws::MedalStageInfos& stages, int index) {}
};

}  // namespace game
