// A crop on its plot.
#pragma once
#include <string>

namespace game {

// Pending
class Plant {
 public:
  // From the registry's record of that uid. The plot's construction has to be there.
  static void Spawn(const std::string& uid) {}
};

}  // namespace game
