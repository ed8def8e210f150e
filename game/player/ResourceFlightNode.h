// An icon that flies to the bar where its resource is counted.
#pragma once
#include "engine/scene/Object.h"

namespace game {

// Pending
class ResourceFlightNode : public Component {
 public:
  static ResourceFlightNode* Create() {
    return Object::Create("ResourceFlightNode")->Add<ResourceFlightNode>();
  }
};

}  // namespace game
