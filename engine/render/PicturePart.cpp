/*
 * Splits a picture into square tiles, gathers the marked or unmarked ones into strips, and limits
 * drawing to such a part by the scissor test.
 */
#include "engine/render/PicturePart.h"

#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

namespace {

constexpr int kTile = 32;  // pixels

}  // namespace

// The part must not be empty, as its size is a divisor. For the left half, x from -1 to 0 is moved
// by 0.5 and doubled, and so fills -1 to 1.
Mat4 PicturePart::Of(const Mat4& toClip, IVec2 size) const {
  const Vec2 from = Vec2(low) / Vec2(size) * 2.f - 1.f, to = Vec2(high) / Vec2(size) * 2.f - 1.f;
  const Mat4 toMiddle = glm::translate(Mat4(1), Vec3(-(from + to) / 2.f, 0));
  return glm::scale(Mat4(1), Vec3(2.f / (to - from), 1)) * toMiddle * toClip;
}

// Rounds up: 100 pixels take 4 tiles, the last only 4 pixels wide.
PictureTiles::PictureTiles(IVec2 size)
    : size_(size), count_((size + kTile - 1) / kTile), marked_(size_t(count_.x * count_.y)) {}

void PictureTiles::Mark(const Rect& part) {
  const Vec2 tiles = Vec2(size_) / float(kTile);
  const IVec2 low = glm::max(IVec2(glm::floor(Vec2(part.x, part.y) * tiles)), IVec2(0));
  const IVec2 high = glm::min(IVec2(glm::ceil(Vec2(part.Right(), part.Top()) * tiles)), count_);
  for (int y = low.y; y < high.y; ++y)
    for (int x = low.x; x < high.x; ++x) marked_[size_t(y * count_.x + x)] = true;
}

std::vector<PicturePart> PictureTiles::Find(bool marked) const {
  std::vector<PicturePart> parts;
  for (int y = 0; y < count_.y; ++y) {
    for (int x = 0; x < count_.x; ++x) {
      if (marked_[size_t(y * count_.x + x)] != marked) continue;
      const IVec2 low = IVec2(x, y) * kTile, high = glm::min(low + kTile, size_);
      // A strip goes on only in the same row and without a gap.
      if (parts.empty() || parts.back().low.y != low.y || parts.back().high.x != low.x)
        parts.push_back({low, high});
      parts.back().high = high;
    }
  }
  return parts;
}

OnlyPart::OnlyPart(const PicturePart& part) {
  glEnable(GL_SCISSOR_TEST);
  glScissor(part.low.x, part.low.y, part.Size().x, part.Size().y);
}

// Switches the test off altogether, so these don't nest.
OnlyPart::~OnlyPart() { glDisable(GL_SCISSOR_TEST); }

}  // namespace engine
