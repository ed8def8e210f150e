// A veteran with all that their level brings, and decorations up to 2,000 buildings.
#pragma once
#include "game/map/BuildDataManager.h"
#include "game/rules/ItemIds.h"
#include "tests/TestGame.h"

namespace game {

struct CrowdedIsland : TestGame {
  explicit CrowdedIsland(int level = 28) {
    SignUp(level);
    game.Start();
    PlayToHome();
    Play(2);
    auto& units = engine::Run::Get<BuildDataManager>().builtConstructions;
    for (Uid uid = 1; units.size() < 2000; ++uid)
      units[uid] = {.uid = uid, .unitId = kTree, .buildState = BuildState::BuildComplete};
  }
};

}  // namespace game
