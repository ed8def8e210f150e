#include "engine/render/Fineness.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kFirst = 0.5f, kScaleStep = 0.1f;
constexpr double kRoomForMore = 0.78;  // a step costs up to a fifth of the time
constexpr double kTooMuch = 1.02;
constexpr double kHitch = 3;  // one frame that loads something says nothing about the others

}  // namespace

float Fineness::Next(double load, float least) {
  scale_ = std::max(scale_ > 0 ? scale_ : kFirst, least);
  sum_ += std::min(load, kHitch);
  if (++frames_ < kFrames) return scale_;
  const double usual = sum_ / frames_;
  sum_ = frames_ = 0;
  wait_ = std::max(wait_ - 1, 0);
  if (usual > kTooMuch && scale_ > least) {
    scale_ = std::max(scale_ - kScaleStep, least);
    // A scale that was too much once will be again. Without patience the picture would keep changing.
    wait_ = patience_;
    patience_ *= 2;
  } else if (usual < kRoomForMore && wait_ == 0) {
    scale_ = std::min(scale_ + kScaleStep, 1.f);
  }
  return scale_;
}

}  // namespace engine
