// What a tap on a finished building, a crop or a find opens, by its kind. For the buildings that stand for a
// feature see SpecialTaps.h.
#pragma once

namespace game {

class Selectable;

struct TapRouting {
  static void OnShortClick(Selectable& tapped);
};

}  // namespace game
