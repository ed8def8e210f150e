// One achievement with a page for each stage, whose medal is claimed there.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
struct AchievementsDialog {
  static void ShowDialog(int medalId, const ws::MedalStageInfos& stages) {}
};

}  // namespace game
