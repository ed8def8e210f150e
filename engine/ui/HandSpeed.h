// How fast a hand moves what it drags, by its way in the last moments. What is let go glides on at that
// speed, and stays where the hand has rested before.
#pragma once
#include <cmath>

namespace engine {

template <class Way>
class HandSpeed {
 public:
  // Once a frame, while it is held.
  void Move(Way way, float seconds) {
    constexpr float kMemory = 0.03f;  // seconds
    const float kept = std::exp(-seconds / kMemory);
    way_ = way_ * kept + way;
    seconds_ = seconds_ * kept + seconds;
  }
  // For each second.
  Way Speed() const { return seconds_ > 0 ? way_ / seconds_ : Way(0); }

 private:
  Way way_{0};
  float seconds_ = 0;
};

}  // namespace engine
