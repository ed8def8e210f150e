// What the build store has to say of a unit to this player now, and which units it lists.
#pragma once
#include <vector>

#include "game/config/records/ConfigEnums.h"

namespace game {

struct BuildOffer {
  explicit BuildOffer(int unitId);

  enum class State {
    Open,
    Locked,     // until `level`
    Full,       // the player has as many as their level allows, or as there can be
    OffSeason,  // sold at another time
  };

  int unitId;
  BuildingType type;
  State state = State::Open;
  bool isSold;    // to this player now; what they have in their store can be placed all the same
  int level = 0;  // that the next copy takes; 0 when the player has it
  int copy;       // whose price and people are told: the next one, or of a full kind the last
  int stored;     // in the player's store, to be placed for nothing

  // The units of a category, in their order there.
  static std::vector<int> Units(BuildingType type, GarnishType garnishType);
  // Where the player can build something, if anywhere.
  static BuildingType DefaultCategory();
  // The store has something of that kind for the player now.
  static bool HasOpen(BuildingType type);
  // Whether the building is sold only for a time, and that is now.
  static bool CheckActiveItem(int unitId);
};

}  // namespace game
