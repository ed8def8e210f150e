// Every tap on every toggle, for sounds and statistics, as ButtonPresses has those on buttons.
#pragma once
#include "engine/core/Signal.h"

namespace engine {

class Toggle;

struct ToggleTaps {
  Signal<Toggle&> onTap;
};

}  // namespace engine
