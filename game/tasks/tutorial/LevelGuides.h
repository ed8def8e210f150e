// The lessons that a level of the player's brings. One that was cut short, as by closing the game, comes
// again after the next sign-in, as soon as the player is idle.
#pragma once
#include <optional>
#include <vector>

#include "game/shell/AutoUpdateModule.h"
#include "game/shell/PerSignIn.h"

namespace game {

class LevelGuides : public IAutoUpdate, public PerSignIn {
 public:
  // The player has seen what their new level unlocks.
  static void StartForNewLevel();

  bool AutoUpdate() override;

 private:
  // Those that the player's level has brought, and that weren't seen to their end.
  static std::vector<int> Due();

  std::optional<std::vector<int>> waiting_;  // known from the first look on
};

}  // namespace game
