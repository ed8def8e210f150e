#include "engine/render/RestingView.h"

#include <fmt/format.h>

namespace engine {

namespace {

// Each has a row and a column for itself, so that edges of any slant get all the steps between. Together they
// are as wide as a pixel, or the stairs of steep edges would show.
constexpr std::array kAsides = {Vec2(-0.24f, -0.48f), Vec2(0), Vec2(0.24f, 0.48f), Vec2(-0.48f, 0.24f),
                                Vec2(0.48f, -0.24f)};

Vec2 AsideOf(size_t number) { return kAsides[number % kAsides.size()]; }

}  // namespace

void RestingView::Next(const Mat4& toClip, IVec2 size) {
  ++newest_;
  if (std::exchange(toClip_, toClip) != toClip) first_ = newest_;
  gl::Framebuffer& picture = pictures_[newest_ % pictures_.size()];
  if (picture.Size() != size) picture = gl::Framebuffer(size, gl::Format::Rgba8, {}, 1, gl::Format::Rgba8);
}

Vec2 RestingView::Aside() const { return AsideOf(newest_); }

float RestingView::Strength() const {
  return IsComplete() ? std::min(float(newest_ - first_ + 1 - kShown) / float(kShown), 1.f) : 0;
}

const gl::Framebuffer* RestingView::Alike() const {
  return newest_ - first_ < kShown ? nullptr : &Picture(newest_ - kShown);
}

void RestingView::UseTogether(Shaders& shaders, const gl::Texture& depth) const {
  const gl::Program& program = shaders.UseOnScreen("together");
  int unit = Shaders::Own;
  const auto give = [&](std::string_view name, const gl::Texture& picture) {
    picture.Bind(unit);
    program.Set(name, unit++);
  };
  std::array<Vec4, kShown> asides;
  for (size_t i = 0; i < kShown; ++i) {
    give(fmt::format("picture{}", i), Picture(newest_ - i).Color());
    const bool isCompared = newest_ - i - first_ >= kShown;
    asides[i] = Vec4(AsideOf(newest_ - i) / Vec2(Newest().Size()), isCompared ? 0 : 1, 0);
  }
  give("around", Newest().Second());
  give("depthMap", depth);
  program.Set("asides", asides);
}

}  // namespace engine
