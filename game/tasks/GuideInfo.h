// Plays one step of the tutorial.
#pragma once
#include "engine/scene/Object.h"

namespace game {

// Pending
struct GuideInfo {
  // Lifts the object above the tutorial's veil.
  static void AddCanvas(Object& object, int order, std::string_view layer) {}
};

}  // namespace game
