/*
 * Holds what one camera reuses from picture to picture: its framebuffers and the still things
 * gathered for it. Sights::Find comes first for each picture and hands back the sight whose
 * Purpose is equal, or builds one. Since that Purpose is const, a resized view gets another sight.
 * Gather then renews `still` when needed, and KeepStill and TakeStill carry a picture's still part
 * into the next.
 */
#include "engine/render/Sight.h"

namespace engine {

namespace {

constexpr uint32_t kForgotten = 60;  // pictures
// Each takes much of the card's memory, and a window that is resized asks for many.
constexpr size_t kMost = 4;

}  // namespace

Sight::Sight(const Purpose& purpose, std::weak_ptr<const bool> world)
    : purpose(purpose), worldLife(std::move(world)) {
  const bool high = purpose.IsHigh();
  const gl::Format light = purpose.isBackdrop ? gl::Format::Rgba16F : gl::Format::Rg11B10F,
                   format = purpose.HoldsLight() ? light : gl::Format::Rgba8;
  IVec2 drawn = purpose.size;
  // A backdrop 600 rows high is painted in 240 rows, while `resolved` below keeps the full size.
  if (purpose.isBackdrop) drawn.y = std::min(drawn.y, Purpose::kStrip);
  const auto depth = high ? std::optional(gl::Format::Depth) : std::nullopt,
             shade = purpose.isBackdrop ? std::optional(gl::Format::Rg11B10F) : std::nullopt;
  picture = gl::Framebuffer(drawn, format, gl::Format::Depth, high ? purpose.smoothing : 1, shade);
  if (purpose.isBackdrop) strip = gl::Framebuffer(drawn, format, depth, 1, shade);
  if (high || !purpose.whole) resolved = gl::Framebuffer(purpose.size, format, depth, 1, shade);
  if (purpose.whole) open = gl::Framebuffer(glm::max(purpose.size / 2, IVec2(1)), gl::Format::R8);
}

bool Sight::Gather(const RenderWorld& world, const Mat4& toClip, const Eye& eye, float detail) {
  // An all-zero toClip_ equals no real projection, so the first call gathers.
  if (world.version_ == version_ && toClip == toClip_) return false;
  version_ = world.version_;
  toClip_ = toClip;
  still.Gather(world, toClip, eye, {InstanceDrawer::Which::Still, purpose.layers, detail});
  return true;
}

void Sight::KeepStill(bool keeps) {
  keepsStill = keeps;
  if (!keeps) return;
  if (!kept_) kept_ = gl::Framebuffer(purpose.size, gl::Format::Rgba8, gl::Format::Depth);
  picture.CopyTo(kept_, true);
  picture.Bind();
}

void Sight::TakeStill() {
  keepsStill = false;
  kept_.CopyTo(picture, true);
  picture.Bind();
}

Sight& Sights::Find(const RenderWorld& world, const Sight::Purpose& purpose) {
  ++pictures_;
  // This goes before the search: a new world may lie at a dead one's address, and their purposes
  // would compare equal. A sight last found at count 100 goes at 161.
  std::erase_if(sights_, [&](const auto& sight) {
    return sight->worldLife.expired() || pictures_ - sight->drawnAt > kForgotten;
  });
  auto found = std::ranges::find(sights_, purpose, [](const auto& sight) { return sight->purpose; });
  if (found == sights_.end()) {
    if (sights_.size() >= kMost)
      sights_.erase(std::ranges::min_element(sights_, {}, [](const auto& sight) { return sight->drawnAt; }));
    found = sights_.insert(sights_.end(), std::make_unique<Sight>(purpose, world.life_));
  }
  (*found)->drawnAt = pictures_;
  return **found;
}

}  // namespace engine
