// Things to pick up on the farm. The server scatters them each day, and decides what they yield.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

class Selectable;

class FarmCollectModule : public BaseModule {
 public:
  FarmCollectModule() : BaseModule(ModuleType::Farm) {}

  // The player picks it up: it swells, shrinks, and is gone.
  void OnGoodsDestroy(Selectable& found);
  // Leads the player to where the item can be picked up, or says that it can't.
  void JumpToCollect(int itemId);

  // Finds make room while the island is rearranged. A find under a building is lost afterwards, as the
  // server sees it too.
  void HideAll();
  void ShowAll();

  Vec2 animStartPosition{0};  // on the screen, where something was collected last
};

}  // namespace game
