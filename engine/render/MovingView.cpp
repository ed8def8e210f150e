#include "engine/render/MovingView.h"

namespace engine {

void MovingView::Use(Shaders& shaders, const RestingView& pictures, const gl::Texture& depth,
                     const Mat4& toClip, IVec2 size) {
  newest_ = 1 - newest_;
  if (Newest().Size() != size) shown_[newest_] = gl::Framebuffer(size, gl::Format::Rgba8);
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
  Follow(Newest().Color(), toClip);
}

}  // namespace engine
