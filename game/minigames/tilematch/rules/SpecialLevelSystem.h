// The levels of animal tiles that teach something: at first the player may only take what the lesson is
// about.
#pragma once

namespace game::AnimalMatch {

class BattleManager;

struct SpecialLevelSystem {
  // Once the board is there.
  static void Treat(BattleManager& match);
  // Before a tap, with the number of taps before it.
  static void Click(BattleManager& match, int taps);
  // The player has read the level's text.
  static void CloseMask(BattleManager& match);
  // Shows the whole board in its colours.
  static void TreatmentLevel21Display(BattleManager& match);
};

}  // namespace game::AnimalMatch
