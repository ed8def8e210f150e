#include "engine/render/RestingView.h"

#include <fmt/format.h>

namespace engine {

namespace {

// Each has a row and a column of the pixel for itself, so that edges of any slant get all the steps between.
constexpr Vec2 kAsides[] = {{0, 0}, {0.2f, 0.4f}, {-0.4f, 0.2f}, {0.4f, -0.2f}, {-0.2f, -0.4f}};

}  // namespace

void RestingView::Next(const Mat4& toClip, IVec2 size) {
  const bool rests = toClip == toClip_;
  toClip_ = toClip;
  newest_ = rests ? (newest_ + 1) % kMost : 0;
  count_ = rests ? std::min(count_ + 1, kMost) : 1;
  if (pictures_[newest_].Size() != size) pictures_[newest_] = gl::Framebuffer(size, gl::Format::Rgba8);
}

Vec2 RestingView::Aside() const { return kAsides[newest_]; }

void RestingView::UseTogether(Shaders& shaders) const {
  const gl::Program& program = shaders.UseOnScreen("together");
  std::array<Vec4, kMost> asides;
  for (size_t i = 0; i < kMost; ++i) {
    const size_t picture = (newest_ + kMost - i) % kMost;
    const int unit = Shaders::Own + int(i);
    // Those that aren't there yet count for nothing.
    asides[i] = Vec4(kAsides[picture], i < count_ ? 1 : 0, 0);
    pictures_[i < count_ ? picture : newest_].Color().Bind(unit);
    program.Set(fmt::format("picture{}", i), unit);
  }
  program.Set("asides", asides);
}

}  // namespace engine
