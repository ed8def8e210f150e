// Clouds that cover the screen while the scene changes.
#pragma once

namespace game {

// Pending
class CloudMaskUI {
 public:
  void CloudIn(bool showText) {}
  void CloudOut() {}
  bool IsAnimationPlaying() const { return false; }
};

}  // namespace game
