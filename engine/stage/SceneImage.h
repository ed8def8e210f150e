// Shows what a camera sees in the box of a UI object: a figure in its new clothes, a prize that turns.
#pragma once
#include "engine/render/Gl.h"
#include "engine/scene/Entity.h"
#include "engine/ui/Visual.h"

namespace engine {

class Camera;

class SceneImage : public Visual {
 public:
  SceneImage() = default;
  SceneImage(const SceneImage& other) : Visual(other), camera(other.camera) {}

  // Disabled, or it would show the same in the window. With a transparent background the canvas shows
  // through.
  Ref<Camera> camera;

  void Paint(Painter& painter) override;

 private:
  gl::Framebuffer picture_;
};

}  // namespace engine
