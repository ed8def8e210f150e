// While clouds hide everything, only they have to move. What is built and made behind them takes a part of
// each frame, and pictures lack the rest until it is there. On a slow machine the clouds alone take long:
// there half of the time is for what the player waits for.
#pragma once
#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace engine {

struct HiddenWork {
  bool isHidden = false;
  bool isWhole = false;  // the scene is drawn behind them already: its first pictures take long
  bool lacks = false;    // something was left out of a picture: whoever reads this sets it back

  bool HidesScene() const { return isHidden && !isWhole; }

  // Whether another piece of work fits into this frame. The first always does, and all do while they are
  // seen.
  bool HasTime() {
    constexpr double kLeast = 0.015, kMost = 0.1;  // seconds
    const Clock& clock = Run::Get<Clock>();
    const double now = clock.Watch(), sinceLast = now - std::exchange(asked_, now);
    if (std::exchange(frame_, clock.Frame()) != clock.Frame()) {
      begun_ = now;
      share_ = std::clamp(sinceLast, kLeast, kMost);
    }
    return !isHidden || now - begun_ < share_;
  }

  // To be called in each frame, for what would hold up a single one. `part` does some of it, and tells
  // whether any is left. Behind clouds it is done as often as there is time, and they part once none is left.
  template <class Part>
  void DoPart(const Part& part) {
    bool isLeft = part();
    while (isLeft && isHidden && HasTime()) isLeft = part();
    lacks |= isLeft;
  }

 private:
  uint64_t frame_ = 0;
  double begun_ = 0, asked_ = 0, share_ = 0;
};

}  // namespace engine
