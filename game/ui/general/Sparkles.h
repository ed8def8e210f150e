// A burst of sparks from the middle of its box to the edge: something good has happened there.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Visual.h"

namespace game {

// One spark: four pointed rays.
void PaintSpark(Painter& painter, Vec2 at, float ray, Color color);

class Sparkles : public Visual {
 public:
  float seconds = 0.5f;
  FIELDS(seconds)

  void Burst();
  void Paint(Painter& painter) override;

 protected:
  virtual Rect Area() const { return GetBox().Local(); }

 private:
  Tween burst_;
  float age_ = 1;  // 1: over
};

}  // namespace game
