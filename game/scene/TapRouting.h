// What a tap on a finished building, a crop or a find opens, by its kind.
#pragma once

namespace game {

class Selectable;

struct TapRouting {
  static void OnShortClick(Selectable& tapped);
};

}  // namespace game
