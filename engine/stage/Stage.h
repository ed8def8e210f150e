// The run's 3D scene: what the objects with drawable components look like, the light they stand in, and the
// cameras that show them.
#pragma once
#include <functional>
#include <vector>

#include "engine/core/Holds.h"
#include "engine/render/Gl.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Renderer.h"

namespace engine {

class Accent;
class Camera;
class Object;

class Stage {
 public:
  RenderWorld world;
  Ambience ambience = Ambience::Noon();
  // For as long as what the main camera sees lies behind a window. Its picture is drawn anew only a few times
  // a second then.
  Holds blurred;
  // Clouds move over it, or a window is about to. Its last sharp picture stays meanwhile, so that they move
  // smoothly.
  bool holdsStill = false;
  // A window is: the blurred picture has to be there, to come up over the sharp one. See LastBlur.
  bool blursSoon = false;
  // Windows or clouds move over it, and no frame of theirs waits for a finer picture, nor for a newer one of
  // what is blurred.
  bool isCrossed = false;
  // Paints what lies over the main camera's picture and is blurred with it.
  std::function<void(const gl::Framebuffer&)> onBlur;

  // The enabled camera with the lowest order, or null: the one that pointers look through.
  Camera* MainCamera() const { return cameras_.empty() ? nullptr : cameras_.front(); }
  // Whether the next picture can be drawn at once, or has meshes that are yet to be made. That begins now.
  bool IsReady() const;
  // What all enabled cameras see, the lowest order first. False, and nothing drawn, when there is none, or
  // when something hides all of it.
  bool Draw(gl::Framebuffer& target);
  // Makes the main camera's last picture finer while it rests, if the machine draws plain ones. `secondsLeft`
  // tells how long there is time for that.
  void Refine(gl::Framebuffer& target, const std::function<double()>& secondsLeft);
  // What one of them sees, enabled or not.
  void Draw(const Camera& camera, gl::Framebuffer& target);
  // The nearest object with a collider at a point of the window, when the main camera takes pointers.
  Object* Touched(Vec2 windowPoint) const;

 private:
  friend class Accent;
  friend class Camera;
  Shot ShotOf(const Camera& camera) const;
  void ForgetStill();
  void MakeStill(const Camera& camera, IVec2 size, bool anew);
  void MakeBlurred(const Camera& camera, IVec2 size);

  std::vector<Camera*> cameras_;  // in their order
  std::vector<Accent*> accents_;
  gl::Framebuffer blurred_, still_;
  bool hasStill_ = false;
  Eye blurredFrom_;
  double blurredAt_ = -1;   // unscaled time; below 0 before the first picture since it was sharp
  int blurredThings_ = 0;   // in the world at that time
  double handRestsAt_ = 0;  // when fingers and the mouse will have done nothing for a while
};

}  // namespace engine
