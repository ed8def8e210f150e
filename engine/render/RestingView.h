// Smooth edges for machines that can spare one sample for each pixel only. While a view rests, each of its
// pictures is drawn a part of a pixel aside from the one before, and the last few are shown together. What
// has changed meanwhile is shown as the newest picture has it.
#pragma once
#include <array>

#include "engine/render/Shaders.h"

namespace engine {

class RestingView {
 public:
  // Before a picture of that many pixels is drawn. An eye that has moved begins anew.
  void Next(const Mat4& toClip, IVec2 size);
  // The next picture begins anew, even if the eye rests.
  void Forget() { toClip_ = Mat4(0); }
  // How far aside the newest picture is to be drawn, in pixels.
  Vec2 Aside() const;
  // Where it goes.
  const gl::Framebuffer& Newest() const { return Picture(newest_); }
  // Whether there are enough to be shown together. Until then the view counts as moving.
  bool IsComplete() const { return newest_ - first_ + 1 >= kShown; }
  // From 0 to 1 in the pictures after that: those that are shown together come up softly.
  float Strength() const;
  // The last one that was drawn aside in the same way: where both are alike, nothing has moved. Null at
  // first.
  const gl::Framebuffer* Alike() const;
  // Whether the view has rested for so long that its pictures stay as they are while nothing moves.
  bool IsSettled() const { return newest_ - first_ >= 3 * kShown; }
  // The program that shows the last pictures together, in use: it only has to fill the target. `depth` is the
  // newest one's.
  void UseTogether(Shaders& shaders, const gl::Texture& depth) const;

 private:
  static constexpr size_t kShown = 5;
  const gl::Framebuffer& Picture(size_t number) const { return pictures_[number % pictures_.size()]; }

  std::array<gl::Framebuffer, kShown + 1> pictures_;
  size_t newest_ = 0;  // the number of pictures before it,
  size_t first_ = 0;   // and before the first since the eye rests
  Mat4 toClip_{0};
};

}  // namespace engine
