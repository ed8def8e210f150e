// One stroke of a finger works everything that it passes: slots to collect from, or to fill.
#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "engine/ui/Pointer.h"

namespace game {

// It takes the drags that begin on it, so that its list holds still under the finger.
class SlideTarget : public DragTarget {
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
  bool isSliding_ = false;
  std::vector<Ref<Object>> handled_;
};

}  // namespace game
