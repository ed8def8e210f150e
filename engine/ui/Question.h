// Beside a button: what the player has to answer before a tap counts.
#pragma once
#include <functional>

#include "engine/scene/Component.h"

namespace engine {

class Question : public Component {
 public:
  // The tap counts when that calls `goOn`: now, later or never.
  std::function<void(std::function<void()> goOn)> ask;
};

}  // namespace engine
