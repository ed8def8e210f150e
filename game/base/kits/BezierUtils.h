// Points on curves of any degree, and a number that rolls.
#pragma once
#include <vector>

#include "engine/animation/Tween.h"

namespace game {

struct BezierUtils {
  // Two control points make a line, three a bow, four an S; none the origin.
  static Vec3 Bezier(std::vector<Vec3> points, float t) {
    for (; points.size() > 1; points.pop_back()) {
      for (size_t i = 0; i + 1 < points.size(); ++i) points[i] = glm::mix(points[i], points[i + 1], t);
    }
    return points.empty() ? Vec3(0) : points[0];
  }
  // So many points at equal steps of t: without the start, with the end.
  static std::vector<Vec3> GetPowerBeizerList(const std::vector<Vec3>& points, int segments) {
    std::vector<Vec3> curve;
    for (int i = 1; i <= segments; ++i) curve.push_back(Bezier(points, float(i) / float(segments)));
    return curve;
  }
};

struct DigtialAnimTool {
  // `show` gets whole numbers from start to end, for as long as the owner lives.
  static Tween SetDigitalScrollAnim(TweenOwner owner, int start, int end, float seconds,
                                    std::function<void(int)> show) {
    return Tween::Value<float>(owner, 0, 1, seconds, [=](const float& t) {
      show(int(std::floor(start + (double(end) - start) * t)));
    });
  }
};

}  // namespace game
