// Whether the player's level of animal tiles is hard.
#pragma once

namespace game::AnimalMatch {

struct ItemSystem {
  static bool CheckCurrentLevelIsHard();
};

}  // namespace game::AnimalMatch
