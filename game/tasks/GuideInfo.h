// Plays one step of the tutorial.
#pragma once
#include "engine/scene/Object.h"

namespace game {

// Pending
class GuideInfo : public Component {
 public:
  // Lifts the object above the tutorial's veil.
  static void AddCanvas(Object& object, int order, std::string_view layer) {}
};

}  // namespace game
