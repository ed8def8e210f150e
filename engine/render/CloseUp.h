// What a world is looked at for from near by. Whatever would stand before it isn't drawn.
#pragma once
#include <algorithm>

#include "engine/core/Math.h"

namespace engine {

class RenderWorld;

struct CloseUp {
  const RenderWorld* world = nullptr;
  Vec4 subject{0};  // a ball, its radius in w

  // Nothing stands before a ball without a size.
  Vec4 SubjectIn(const RenderWorld& seen) const { return &seen == world ? subject : Vec4(0); }
  // Whether that ball hides some of the subject.
  static bool IsBefore(Vec4 subject, Vec4 ball, Vec3 eye) {
    if (subject.w <= 0) return false;
    const Vec3 way = Vec3(subject) - eye, there = Vec3(ball) - eye;
    const float distance = glm::length(way), along = glm::dot(there, way) / distance;
    if (along < -ball.w || along > distance - subject.w) return false;
    const float part = std::max(along / distance, 0.f);  // the sight of it gets narrower towards the eye
    return glm::distance(there, way * part) < ball.w + subject.w * part;
  }
};

}  // namespace engine
