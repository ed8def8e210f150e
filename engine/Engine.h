// One frame of everything, in its order.
#pragma once
#include <functional>

#include "engine/render/Gl.h"

namespace engine {

class Engine {
 public:
  Engine();
  // Moves the game on by that much time, and draws nothing: input, network, updates, waits, movements, late
  // updates.
  void Step(double seconds);
  // `asleep` tells how long the computer has slept so far. To the game, a sleep is a stay in the background.
  void WatchForSleep(std::function<double()> asleep);
  // Draws the scene and the interface. Needs an open window, whose Present then shows them. False when the
  // last picture stays.
  bool Draw();
  // Something has opened that can't be drawn yet. What has changed meanwhile is seen together with it: a
  // button that it is about to cover, say, doesn't come free before the player's eyes. Set for one frame.
  bool keepsPicture = false;
  // In the time that is left before the next frame: a view that rests grows finer.
  void Refine(const std::function<double()>& secondsLeft);
  // What was drawn last, as large as the window.
  const gl::Framebuffer& Picture() const { return picture_; }

 private:
  void NoticeSleep();

  gl::Framebuffer picture_;
  bool paused_ = false;
  std::function<double()> asleep_;
  double noticedSleep_ = 0;
};

}  // namespace engine
