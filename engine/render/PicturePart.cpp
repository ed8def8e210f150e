#include "engine/render/PicturePart.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

Mat4 PicturePart::Of(const Mat4& toClip, IVec2 size) const {
  const Vec2 from = Vec2(low) / Vec2(size) * 2.f - 1.f, to = Vec2(high) / Vec2(size) * 2.f - 1.f;
  const Mat4 toMiddle = glm::translate(Mat4(1), Vec3(-(from + to) / 2.f, 0));
  return glm::scale(Mat4(1), Vec3(2.f / (to - from), 1)) * toMiddle * toClip;
}

OnlyPart::OnlyPart(const PicturePart& part) {
  glEnable(GL_SCISSOR_TEST);
  glScissor(part.low.x, part.low.y, part.Size().x, part.Size().y);
}

OnlyPart::~OnlyPart() { glDisable(GL_SCISSOR_TEST); }

}  // namespace engine
