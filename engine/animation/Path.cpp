/*
 * Measures a Catmull-Rom curve once, in short straight steps, then finds the place at a fraction
 * of its length by looking up the step there.
 */
#include "engine/animation/Path.h"

#include <glm/gtx/spline.hpp>

namespace engine {

Path::Path(std::vector<Vec3> points) : points_(std::move(points)), marks_{0} {
  if (points_.empty()) points_.emplace_back(0);
  Vec3 last = points_[0];
  for (size_t piece = 0; piece + 1 < points_.size(); ++piece) {
    for (int step = 1; step <= kSteps; ++step) {
      const Vec3 next = Curve(piece, float(step) / kSteps);
      marks_.push_back(marks_.back() + glm::distance(last, next));
      last = next;
    }
  }
}

Vec3 Path::At(float fraction) const {
  if (fraction <= 0 || Length() == 0) return points_.front();
  if (fraction >= 1) return points_.back();
  const float way = fraction * Length();
  // The mark at `step` is at most `way` and the next one is greater, even where points coincide,
  // so the division below never meets 0.
  const size_t step = std::upper_bound(marks_.begin(), marks_.end(), way) - marks_.begin() - 1;
  const float part = (way - marks_[step]) / (marks_[step + 1] - marks_[step]);
  // Step 20 is step 4 of piece 1, so t is (4 + part) / 16.
  return Curve(step / kSteps, (float(step % kSteps) + part) / kSteps);
}

Vec3 Path::Curve(size_t piece, float t) const {
  // Beyond its ends the curve would go straight on.
  const Vec3 &a = points_[piece], &b = points_[piece + 1];
  const Vec3 before = piece > 0 ? points_[piece - 1] : 2.f * a - b;
  const Vec3 after = piece + 2 < points_.size() ? points_[piece + 2] : 2.f * b - a;
  return glm::catmullRom(before, a, b, after, t);
}

}  // namespace engine
