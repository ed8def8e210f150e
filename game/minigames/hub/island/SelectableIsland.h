// What a tap on a thing of the island activity does, by its kind.
#pragma once

namespace game {

class IslandConstruction;

struct SelectableIsland {
  static void OnShortClick(IslandConstruction& tapped);
};

}  // namespace game
