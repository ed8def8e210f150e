// Follows a target that may move, without ever jumping or swinging past it.
#pragma once
#include <algorithm>

namespace engine {

// The next value. `velocity` belongs to the movement and begins at 0; `smoothTime` is about how many seconds
// it takes to get there.
inline float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds) {
  const float omega = 2 / std::max(smoothTime, 0.0001f), x = omega * seconds;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = current - target, rate = (velocity + omega * change) * seconds;
  velocity = (velocity - omega * rate) * decay;
  const float next = target + (change + rate) * decay;
  if ((target > current) != (next > target)) return next;
  velocity = 0;
  return target;
}

}  // namespace engine
