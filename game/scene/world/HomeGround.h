// The home island itself: land, shore and sea, and the wild plants on it.
#pragma once
#include "engine/scene/Object.h"

namespace game {

struct HomeGround {
  static Object* Create(Object* parent);
};

}  // namespace game
