// While clouds hide everything, only they have to move smoothly. What is built and made behind them takes a
// part of each frame, and pictures lack the rest until it is there.
#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace engine {

struct HiddenWork {
  bool isHidden = false;
  bool lacks = false;  // something was left out of a picture: whoever reads this sets it back

  // Whether another piece of work fits into this frame. The first always does, and all do while they are
  // seen.
  bool HasTime() {
    constexpr double kShare = 0.015;  // seconds
    const Clock& clock = Run::Get<Clock>();
    if (std::exchange(frame_, clock.Frame()) != clock.Frame()) begun_ = clock.Watch();
    return !isHidden || clock.Watch() - begun_ < kShare;
  }

 private:
  uint64_t frame_ = 0;
  double begun_ = 0;
};

}  // namespace engine
