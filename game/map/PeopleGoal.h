// What more people than live on the island would open.
#pragma once
#include <optional>
#include <vector>

#include "engine/core/Phrase.h"

namespace game {

struct PeopleGoal {
  int people = 0;  // that have to live there
  int unitId = 0;  // the building; 0: more land
  int level = 0;   // that it takes, too; 0 when the player has it

  // The nearest, something new before more of the same; nothing when there are enough people for all.
  static std::optional<PeopleGoal> Next();
  int Lacking() const;  // so many more than live there
  // The same for the next building of that kind.
  static int LackingFor(int unitId);
  // The kinds of homes that bring so many more people for the fewest coins, each as often as it is to be
  // built. When there are too few for that, those that bring the most.
  static std::vector<int> HomesFor(int lacking);
  // From which level on there are more homes to be built for it. 0 when there are some now.
  static int LevelOfMoreHomes();
  Phrase Name() const;  // "Candy shop"
};

}  // namespace game
