#include "engine/render/MovingView.h"

namespace engine {

const gl::Framebuffer& MovingView::Next(IVec2 size) {
  newest_ = 1 - newest_;
  if (Newest().Size() != size) shown_[newest_] = gl::Framebuffer(size, gl::Format::Rgba8);
  return Newest();
}

void MovingView::Use(Shaders& shaders, const RestingView& pictures, const gl::Texture& depth,
                     const Mat4& toClip, const std::optional<Fine>& fine) {
  if (!before_) Follow(pictures.Newest().Color(), toClip);
  const gl::Program& moving = shaders.UseOnScreen("moving");
  pictures.Newest().Color().Bind(Shaders::Own);
  pictures.Newest().Second().Bind(Shaders::Own + 1);
  depth.Bind(Shaders::Own + 2);
  before_->Bind(Shaders::Own + 3);
  moving.Set("now", Shaders::Own);
  moving.Set("around", Shaders::Own + 1);
  moving.Set("depthMap", Shaders::Own + 2);
  moving.Set("before", Shaders::Own + 3);
  // Single precision loses the far end of the island in the difference between two pictures.
  moving.Set("fromClip", Mat4(glm::dmat4(toClip_) * glm::inverse(glm::dmat4(toClip))));
  moving.Set("aside", pictures.Aside() / Vec2(pictures.Newest().Size()));
  (fine ? *fine->colors : *before_).Bind(Shaders::Own + 4);
  (fine ? *fine->depth : depth).Bind(Shaders::Own + 5);
  moving.Set("fine", Shaders::Own + 4);
  moving.Set("fineDepth", Shaders::Own + 5);
  Vec2 steps(0);
  if (fine) {
    moving.Set("toFine", Mat4(glm::dmat4(fine->toClip) * glm::inverse(glm::dmat4(toClip))));
    const Mat4 rows = glm::transpose(fine->toClip);
    steps = {glm::length(Vec3(rows[2])), glm::length(Vec3(rows[3]))};
  }
  moving.Set("fineSteps", steps);
}

}  // namespace engine
