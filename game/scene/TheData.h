// Gives the home scene its interface, at first and after each new sign-in.
#pragma once
#include "game/scene/hud/TheUI.h"

namespace game {

class TheData {
 public:
  void Init() { Run::Get<TheUI>().Init(); }
};

}  // namespace game
