/*
 * Shrinks the source step by step, then goes back up through the same framebuffers to the largest,
 * which holds the result. They are kept between calls as long as the number of passes and the
 * halved size stay the same.
 */
#include "engine/render/Blur.h"

#include <epoxy/gl.h>

namespace engine {

const gl::Texture& Blur::Apply(Shaders& shaders, const gl::Texture& source, int passes, float radius) {
  // A source of 1920x1080 with 3 passes gets levels of 960x540, 480x270 and 240x135. Making them
  // anew destroys the texture that an earlier call returned.
  if (int(levels_.size()) != passes || levels_[0].Size() != glm::max(source.Size() / 2, IVec2(1))) {
    levels_.clear();
    IVec2 size = source.Size();
    for (int i = 0; i < passes; ++i)
      levels_.emplace_back(size = glm::max(size / 2, IVec2(1)), source.GetFormat());
  }
  // The core profile of OpenGL can't draw without a vertex array, even where no attribute is read
  // from one.
  none_.Bind();
  auto step = [&](const gl::Program& program, const gl::Texture& from, const gl::Framebuffer& to) {
    to.Bind();
    from.Bind(Shaders::Own);
    program.Set("source", Shaders::Own);
    program.Set("reach", radius / Vec2(from.Size()));
    glDrawArrays(GL_TRIANGLES, 0, 3);
  };
  const gl::Program& down = shaders.UseOnScreen("blur_down");
  for (size_t i = 0; i < levels_.size(); ++i) step(down, i ? levels_[i - 1].Color() : source, levels_[i]);
  const gl::Program& up = shaders.UseOnScreen("blur_up");
  for (size_t i = levels_.size() - 1; i > 0; --i) step(up, levels_[i].Color(), levels_[i - 1]);
  return Result();
}

}  // namespace engine
