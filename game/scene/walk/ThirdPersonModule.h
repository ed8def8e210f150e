// Walking the island as who the player is to others. ThirdPersonUI begins and ends it.
#pragma once
#include "engine/scene/Object.h"
#include "game/shell/BaseModule.h"

namespace game {

class ThirdPersonNpcController;

class ThirdPersonModule : public BaseModule {
 public:
  ThirdPersonModule() : BaseModule(ModuleType::Farm) {}

  // Shows the figure, which is made at first and kept. Null while there is no island.
  ThirdPersonNpcController* ThirdPersonNpc();
  void ThirdPersonNpcHide();

 private:
  Ref<Object> avatar_;
};

}  // namespace game
