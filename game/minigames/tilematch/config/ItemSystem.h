// Which levels of animal tiles are hard.
#pragma once

namespace game::AnimalMatch {

struct ItemSystem {
  static bool CheckLevelIsHard(int level);
  static bool CheckCurrentLevelIsHard();
};

}  // namespace game::AnimalMatch
