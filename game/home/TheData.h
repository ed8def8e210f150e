// What the home scene is made of.
#pragma once
#include "game/home/TheUI.h"

namespace game {

// Pending
class TheData {
 public:
  void Init() { Run::Get<TheUI>().Init(); }
};

}  // namespace game
