// A smooth curve through points, walked by the length of the way.
#pragma once
#include <span>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

class Path {
 public:
  explicit Path(std::vector<Vec3> points);

  float Length() const { return marks_.back(); }
  // The place after that fraction of the length.
  Vec3 At(float fraction) const;

 private:
  static constexpr int kSteps = 16;  // of each piece between two points
  Vec3 Curve(size_t piece, float t) const;

  std::vector<Vec3> points_;
  std::vector<float> marks_;  // the length of the way to each step
};

}  // namespace engine
