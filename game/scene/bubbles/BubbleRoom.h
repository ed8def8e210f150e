// What lies on the screen over the island: buttons, counters, panels. Bubbles keep clear of those.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Object.h"

namespace game {

class BubbleRoom {
 public:
  // Looks at the screen a few times a second. Every canvas of bubbles calls it in each frame.
  void Update();
  // Another number whenever something on the screen has come, gone or moved.
  int Version() const { return version_; }

  // All in pixels of the window.
  const std::vector<Rect>& Taken() const { return taken_; }
  // Something there lies over the island.
  bool IsTaken(Vec2 point) const;
  // The next place to that one that is free of it all, and of `others`; none when it is further away than
  // `reach`.
  std::optional<Rect> FreePlaceBeside(Rect place, float reach, const std::vector<Rect>& others = {}) const;

 private:
  std::vector<Rect> taken_;
  Vec2 window_{0};
  double nextLook_ = 0;  // of the clock's real time
  int version_ = 0;
};

}  // namespace game
