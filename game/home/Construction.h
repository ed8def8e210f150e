// A building of the home map.
#pragma once
#include <string>

#include "engine/scene/Object.h"

namespace game {

// Pending
class Construction {
 public:
  // From the registry's record of that uid.
  static void Spawn(const std::string& uid, Object* parent) {}
};

}  // namespace game
