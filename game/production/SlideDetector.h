// One stroke of a finger works everything that it passes: slots to collect from, or to fill.
#pragma once
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class SlideTarget {
 public:
  // Once a stroke.
  virtual void OnSlide() = 0;
};

// Looks for them below its own object.
class SlideDetector : public Component {
 public:
  void Update() override;

 private:
  void DetectAt(Vec2 windowPoint);

  Vec2 last_{0};
  std::vector<Ref<Object>> handled_;
};

}  // namespace game
