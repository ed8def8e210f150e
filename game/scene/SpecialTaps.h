// What a tap on a building that stands for a feature opens: the player's own, or the host's on a visit.
#pragma once
#include <string_view>
#include <vector>

#include "game/rules/UnlockModuleType.h"
#include "game/scene/SpecialBuildingUnitId.h"

namespace game {

class Selectable;

// Whether the feature is open. Says at which level it will be, in that text, when it isn't.
bool Admits(UnlockModuleType feature, std::string_view text = "building_unlocklevel");

struct SpecialTaps {
  static void Open(Selectable& tapped);
  // On the island of somebody else, too.
  static bool IsForGuests(SpecialBuildingUnitId building);
  // The same without a tap. False when no feature is behind that building.
  static bool Enter(SpecialBuildingUnitId building);
  // The buildings whose feature that level opens.
  static std::vector<int> OpenedAt(int level);
  // Of the buildings whose feature has opened, the newest that the player has never been in; 0 for none. A
  // feature with a button on the home screen has been introduced there.
  static int NewPlace();
};

}  // namespace game
