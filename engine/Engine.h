// One frame of everything, in its order.
#pragma once
#include "engine/render/Gl.h"

namespace engine {

class Engine {
 public:
  Engine();
  // Moves the game on by that much time, and draws nothing: input, network, updates, waits, movements, late
  // updates.
  void Step(double seconds);
  // Draws the scene and the interface and shows them. Needs an open window.
  void Draw();
  // What was drawn last, as large as the window.
  const gl::Framebuffer& Picture() const { return picture_; }

 private:
  gl::Framebuffer picture_;
  bool paused_ = false;
};

}  // namespace engine
