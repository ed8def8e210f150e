// What a finger does to a thing of the expedition's island.
#pragma once
#include "game/scene/Selectable.h"

namespace game {

class IslandConstruction;

class IslandSelectable : public SelectableBase {
 public:
  // The one that was chosen last has an outline.
  static void DisableAllOutline();
  // Any tap or drag has ended: whoever did something else has turned away from what was chosen.
  static void OnRelease();

 protected:
  void OnShortClickEvent() override;
};

}  // namespace game
