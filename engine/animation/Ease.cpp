/*
 * Computes easing curves from one formula for each family. Out and InOut build the other two ways
 * from the \"in\" formula at compile time, and kCurves holds them all as plain function pointers.
 * Eased picks from it by the number of the Ease, and ParseEase counts its way to the same number,
 * so the enum, the table and the two lists of names must keep one order.
 */
#include "engine/animation/Ease.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
// Makes Back swing about a tenth beyond its start.
constexpr float kOvershoot = 1.70158f;

// The "in" curve of each family. The others are the same curve turned round, or both halves of it.
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
// The formula alone would begin at 2^-10, about 0.001, instead of 0.
float Expo(float t) { return t == 0 ? 0 : std::exp2(10 * t - 10); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float Back(float t) { return t * t * ((kOvershoot + 1) * t - kOvershoot); }
float Elastic(float t) {
  // Both ends are met exactly, without the small remainder of the formula.
  if (t == 0 || t == 1) return t;
  return -std::exp2(10 * t - 10) * std::sin((10 * t - 10.75f) * 2 * kPi / 3);
}
// Counts from the end, as a ball that falls and bounces lower each time. 7.5625 is 2.75 squared,
// so neighbouring arcs meet at 0: at back = 1 / 2.75 the first gives 1 - 1, the second 1 - (0.25 +
// 0.75).
float Bounce(float t) {
  const float back = 1 - t;
  const auto arc = [back](float middle, float lift) {
    const float x = back - middle / 2.75f;
    return 1 - (7.5625f * x * x + lift);
  };
  if (back < 1 / 2.75f) return arc(0, 0);
  if (back < 2 / 2.75f) return arc(1.5f, 0.75f);
  if (back < 2.5f / 2.75f) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

// Two of them are wider when both halves are joined.
float BackHalf(float t) {
  // InOut halves the swing; the wider one dips to about -0.2 and so still shows a tenth.
  constexpr float kWide = kOvershoot * 1.525f;
  return t * t * ((kWide + 1) * t - kWide);
}
float ElasticHalf(float t) {
  if (t == 0) return 0;
  return -std::exp2(10 * t - 10) * std::sin((10 * t - 11.125f) * 2 * kPi / 4.5f);
}

using Curve = float (*)(float);

template <Curve kIn>
float Out(float t) {
  // Out<Quad> at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
  return 1 - kIn(1 - t);
}
template <Curve kIn>
float InOut(float t) {
  // InOut<Quad> at 0.75 is 1 - 0.5 * 0.5 / 2 = 0.875.
  return t < 0.5f ? kIn(2 * t) / 2 : 1 - kIn(2 - 2 * t) / 2;
}

// In the order of the names.
// clang-format off
constexpr Curve kCurves[] = {
    [](float t) { return t; },
    Sine, Out<Sine>, InOut<Sine>,
    Quad, Out<Quad>, InOut<Quad>,
    Cubic, Out<Cubic>, InOut<Cubic>,
    Quart, Out<Quart>, InOut<Quart>,
    Quint, Out<Quint>, InOut<Quint>,
    Expo, Out<Expo>, InOut<Expo>,
    Circ, Out<Circ>, InOut<Circ>,
    Back, Out<Back>, InOut<BackHalf>,
    Elastic, Out<Elastic>, InOut<ElasticHalf>,
    Bounce, Out<Bounce>, InOut<Bounce>,
};
// clang-format on

}  // namespace

float Eased(Ease ease, float t) { return kCurves[static_cast<size_t>(ease)](t); }

bool ParseEase(std::string_view name, Ease& out) {
  static constexpr std::string_view kWays[] = {"In", "Out", "InOut"};
  static constexpr std::string_view kFamilies[] = {"Sine", "Quad", "Cubic", "Quart",   "Quint",
                                                   "Expo", "Circ", "Back",  "Elastic", "Bounce"};
  if (name == "Linear") {
    out = Ease::Linear;
    return true;
  }
  // Linear is 0. OutBack, the second way of the eighth family, comes to 1 + 7 * 3 + 1 = 23.
  int ease = 1;
  for (std::string_view family : kFamilies) {
    for (std::string_view way : kWays) {
      // Without the lengths, \"InOutSine\" would pass for \"InSine\".
      if (name.size() == way.size() + family.size() && name.starts_with(way) && name.ends_with(family)) {
        out = static_cast<Ease>(ease);
        return true;
      }
      ++ease;
    }
  }
  return false;
}

}  // namespace engine
