/*
 * Keeps the last two pictures with their matrices and takes turns between them, so that a new one
 * can build on the one before. Next picks and binds the target and has to come before Use, which
 * only sets the program, textures and matrices.
 */
#include "engine/render/MovingView.h"

namespace engine {

void MovingView::Next(const Mat4& toClip, IVec2 size) {
  newest_ = 1 - newest_;
  auto& [picture, how] = shown_[newest_];
  if (picture.Size() != size) picture = gl::Framebuffer(size, gl::Format::Rgba8, gl::Format::Depth);
  how = toClip;
  picture.Bind();
}

void MovingView::Use(Shaders& shaders, const RestingView& pictures, const gl::Texture& depth) const {
  const Shown &now = shown_[newest_], &before = shown_[1 - newest_];
  // Until Next has run twice there is no earlier picture: the newest of `pictures` stands in for
  // it, and `fromClip` comes out as the identity.
  const bool isFirst = !before.picture;
  const gl::Program& moving = shaders.UseOnScreen("moving", pictures.Alike() ? "#define RESTS\n" : "");
  pictures.Newest().Color().Bind(Shaders::Own);
  pictures.Newest().Second().Bind(Shaders::Own + 1);
  depth.Bind(Shaders::Own + 2);
  (isFirst ? pictures.Newest() : before.picture).Color().Bind(Shaders::Own + 3);
  moving.Set("now", Shaders::Own);
  moving.Set("around", Shaders::Own + 1);
  moving.Set("depthMap", Shaders::Own + 2);
  moving.Set("before", Shaders::Own + 3);
  // Single precision loses the far end of the island in the difference between two pictures.
  const glm::dmat4 then(isFirst ? now.toClip : before.toClip);
  moving.Set("fromClip", Mat4(then * glm::inverse(glm::dmat4(now.toClip))));
  moving.Set("aside", pictures.Aside() / Vec2(pictures.Newest().Size()));
}

}  // namespace engine
